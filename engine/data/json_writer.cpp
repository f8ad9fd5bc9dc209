#include "engine/data/json_writer.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <stdexcept>

void JsonWriter::Write(const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Kind::Bool:
            text_ += *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case Type::Kind::Integer:
            WriteNumber(type.get(value));
            break;
        case Type::Kind::Enumeration:
            WriteNumber(*static_cast<const int*>(value));
            break;
        case Type::Kind::Real:
            if (type.size == sizeof(float)) {
                WriteNumber(*static_cast<const float*>(value));
            } else {
                WriteNumber(*static_cast<const double*>(value));
            }
            break;
        case Type::Kind::Text:
            WriteText(*static_cast<const std::string*>(value));
            break;
        case Type::Kind::Time:
            WriteText(type.toText(value));
            break;
        case Type::Kind::Record:
            WriteRecord(type, value);
            break;
        case Type::Kind::Map:
            WriteMap(type, value);
            break;
        case Type::Kind::List:
            WriteList(type, value);
            break;
        case Type::Kind::Shared:
            if (const auto [record, count] = type.items(value); count) {
                Write(*type.item, record);
            } else {
                text_ += type.item->kind == Type::Kind::List ? "[]" : "null";
            }
            break;
        case Type::Kind::Link:
        case Type::Kind::Local:
            throw std::logic_error("this has no JSON");
    }
}

void JsonWriter::WriteShort(const Type& type, const void* value, void* fresh) {
    if (type.kind == Type::Kind::Record) return WriteShortRecord(type, value, fresh);
    const bool isList = type.kind == Type::Kind::List;
    const auto [items, count] =
        isList || type.kind == Type::Kind::Shared ? type.items(value) : std::pair<void*, std::size_t>();
    if (count == 0) return Write(type, value);
    if (isList) text_ += '[';
    for (std::size_t i = 0; i < count; ++i) {
        if (i > 0) text_ += ',';
        type.resize(fresh, 0);
        type.resize(fresh, 1);
        WriteShort(*type.item, static_cast<std::byte*>(items) + i * type.item->size, type.items(fresh).first);
    }
    if (isList) text_ += ']';
}

void JsonWriter::WriteShortRecord(const Type& type, const void* record, void* fresh) {
    bool isEmpty = true;
    text_ += '{';
    for (const Field& field : type.members().Fields()) {
        if (IsLeftOut(*field.type) || IsSame(*field.type, field.In(record), field.In(fresh))) continue;
        text_.append(field.json.substr(std::exchange(isEmpty, false)));
        WriteShort(*field.type, field.In(record), field.In(fresh));
    }
    text_ += '}';
}

bool JsonWriter::IsSame(const Type& type, const void* one, const void* other) const {
    switch (type.kind) {
        case Type::Kind::Bool:
        case Type::Kind::Integer:
        case Type::Kind::Real:
        case Type::Kind::Enumeration:
            return std::memcmp(one, other, type.size) == 0;
        case Type::Kind::Text:
            return *static_cast<const std::string*>(one) == *static_cast<const std::string*>(other);
        default:
            break;
    }
    if (type.items && type.items(one).second != type.items(other).second) return false;
    std::string texts[2];
    JsonWriter(form_, texts[0]).Write(type, one);
    JsonWriter(form_, texts[1]).Write(type, other);
    return texts[0] == texts[1];
}

void JsonWriter::WriteRecord(const Type& type, const void* record) {
    bool isEmpty = true;
    Open('{');
    for (const Field& field : type.members().Fields()) {
        if (IsLeftOut(*field.type)) continue;
        const bool isFirst = std::exchange(isEmpty, false);
        if (form_ == JsonForm::Indented) {
            Next(isFirst);
            text_.append(field.json.substr(1)).append(" ");
        } else {
            text_.append(field.json.substr(isFirst));
        }
        Write(*field.type, field.In(record));
    }
    Close('}', isEmpty);
}

void JsonWriter::WriteMap(const Type& type, const void* map) {
    bool isEmpty = true;
    Open('{');
    type.walk(map, [&](std::string_view key, const void* value) {
        Next(std::exchange(isEmpty, false));
        WriteText(key);
        text_ += form_ == JsonForm::Indented ? ": " : ":";
        Write(*type.item, value);
    });
    Close('}', isEmpty);
}

void JsonWriter::WriteList(const Type& type, const void* list) {
    const auto [items, count] = type.items(list);
    Open('[');
    for (std::size_t i = 0; i < count; ++i) {
        Next(i == 0);
        Write(*type.item, static_cast<std::byte*>(items) + i * type.item->size);
    }
    Close(']', count == 0);
}

bool JsonWriter::IsLeftOut(const Type& type) const {
    switch (type.kind) {
        case Type::Kind::Local:
            return true;
        case Type::Kind::Time:
        case Type::Kind::Map:
            return form_ == JsonForm::Plain;
        default:
            return false;
    }
}

void JsonWriter::Open(char bracket) {
    text_ += bracket;
    ++depth_;
}

void JsonWriter::Next(bool isFirst) {
    if (!isFirst) text_ += ',';
    if (form_ == JsonForm::Indented) text_.append("\n").append(depth_ * 2, ' ');
}

void JsonWriter::Close(char bracket, bool isEmpty) {
    --depth_;
    if (!isEmpty && form_ == JsonForm::Indented) text_.append("\n").append(depth_ * 2, ' ');
    text_ += bracket;
}

template <class Number>
void JsonWriter::WriteNumber(Number number) {
    if constexpr (std::is_floating_point_v<Number>) {
        if (!std::isfinite(number)) {  // JSON has no such number; the reader keeps its own
            text_ += "null";
            return;
        }
    }
    if (number == 0) {
        text_ += '0';
        return;
    }
    char digits[32];
    text_.append(digits, std::to_chars(digits, digits + sizeof(digits), number).ptr);
}

void JsonWriter::WriteText(std::string_view value) {
    static constexpr char hex[] = "0123456789abcdef";
    text_ += '"';
    std::size_t plain = 0;  // where the letters begin that are not written yet
    for (std::size_t i = 0; i < value.size(); ++i) {
        const auto code = static_cast<unsigned char>(value[i]);
        if (code >= 0x20 && code != '"' && code != '\\') continue;
        text_.append(value, plain, i - plain);
        plain = i + 1;
        switch (code) {
            case '\n':
                text_ += "\\n";
                break;
            case '\r':
                text_ += "\\r";
                break;
            case '\t':
                text_ += "\\t";
                break;
            case '"':
            case '\\':
                text_.append({'\\', value[i]});
                break;
            default:
                text_.append("\\u00").append({hex[code >> 4], hex[code & 15]});
        }
    }
    text_.append(value, plain).append("\"");
}
