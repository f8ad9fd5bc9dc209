/*
 * Turns comma-separated text into records by means of their type descriptions. The first line that
 * is neither blank nor a comment settles which field each column fills; later ones ask addRow for
 * a record and write their cells into it. The helpers throw bare messages, and ReadTable puts
 * address and line number before them.
 */
#include "engine/data/table.h"

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"

namespace {

/// The cells of a line. A cell in quotes may hold commas, and quotes twice.
std::vector<std::string> CellsOf(std::string_view line) {
    // Starts with one cell, so a line without commas still gives one, and a comma at the end gives
    // an empty last cell.
    std::vector<std::string> cells(1);
    bool isQuoted = false;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const char letter = line[i];
        // Inside quotes a doubled quote stands for one, and ++i steps over the second: "say
        // ""hi"", you",5 becomes the cells say "hi", you and 5.
        if (letter == '"' && isQuoted && line.substr(i + 1).starts_with('"')) {
            cells.back() += line[++i];
        } else if (letter == '"') {
            isQuoted = !isQuoted;
        } else if (letter == ',' && !isQuoted) {
            cells.emplace_back();
        } else {
            cells.back() += letter;
        }
    }
    if (isQuoted) throw std::runtime_error("a quote stays open");
    return cells;
}

void ReadCell(std::string_view cell, const Type& type, void* value) {
    if (type.kind == Type::Kind::Text) {
        *static_cast<std::string*>(value) = cell;
    } else if (type.kind == Type::Kind::Time) {
        if (!type.fromText(value, cell)) throw std::runtime_error(Join("'", cell, "' is no time"));
    } else if (type.kind == Type::Kind::List) {
        const auto parts = Parts(cell, ';');
        // Resized before items() is asked, since growing may move the items. From there the
        // pointer advances by the item's size in bytes.
        type.resize(value, parts.size());
        auto* item = static_cast<std::byte*>(type.items(value).first);
        for (const auto part : parts) {
            ReadCell(Trim(part), *type.item, item);
            item += type.item->size;
        }
    } else {
        FromText(cell, type, value, nullptr);
    }
}

std::vector<const Field*> FieldsOf(const std::vector<std::string>& names, const MemberTable& members) {
    std::vector<const Field*> fields;
    for (const auto& name : names) {
        // A column whose name begins with # may stay null here; ReadTable then skips its cells.
        fields.push_back(members.FindField(Trim(name)));
        if (!fields.back() && !name.starts_with('#'))
            throw std::runtime_error(Join(members.name, " has no field '", name, "'"));
    }
    return fields;
}

}  // namespace

void ReadTable(const std::string& address, const Type& type, const std::function<void*()>& addRow) {
    const auto text = ReadContent(address);
    std::vector<const Field*> fields;
    int number = 0;
    // Blank lines are kept so that number agrees with the line in the file. A quoted cell cannot
    // run over a line end, as the text is split first.
    for (const auto line : Parts(text, '\n', Empty::Kept)) {
        ++number;
        if (Trim(line).empty() || line.starts_with('#')) continue;
        try {
            const auto cells = CellsOf(Trim(line));
            if (fields.empty()) {
                fields = FieldsOf(cells, type.members());
                continue;
            }
            if (cells.size() != fields.size())
                throw std::runtime_error("this line has more or fewer cells than the first");
            // Asked for only once the count of cells fits, so a line of the wrong length adds no
            // row.
            void* row = addRow();
            for (std::size_t i = 0; i < cells.size(); ++i) {
                const auto cell = Trim(cells[i]);
                if (fields[i] && !cell.empty()) ReadCell(cell, *fields[i]->type, fields[i]->In(row));
            }
        } catch (const std::exception& mistake) {
            throw std::runtime_error(Join(address, ":", std::to_string(number), ": ", mistake.what()));
        }
    }
}
