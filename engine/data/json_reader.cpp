#include "engine/data/json_reader.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/data/text.h"

namespace {

constexpr int deepest = 64;

[[noreturn]] void Fail(std::string_view mistake) { throw std::runtime_error(std::string(mistake)); }

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

void AppendUtf8(std::string& text, unsigned code) {
    const auto add = [&](unsigned byte) { text += static_cast<char>(byte); };
    if (code < 0x80) return add(code);
    if (code < 0x800) {
        add(0xc0 | code >> 6);
    } else if (code < 0x10000) {
        add(0xe0 | code >> 12);
        add(0x80 | (code >> 6 & 0x3f));
    } else {
        add(0xf0 | code >> 18);
        add(0x80 | (code >> 12 & 0x3f));
        add(0x80 | (code >> 6 & 0x3f));
    }
    add(0x80 | (code & 0x3f));
}

/// How many bytes the letter at the front has; 0 when it is no UTF-8.
std::size_t LengthOfLetter(std::string_view text) {
    const auto byte = [&](std::size_t i) {
        return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u;
    };
    const unsigned first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first < 0xc2 ? 0 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
    for (std::size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xc0) != 0x80) return 0;
    }
    const bool isForbidden = (first == 0xe0 && byte(1) < 0xa0) || (first == 0xed && byte(1) >= 0xa0) ||
                             (first == 0xf0 && byte(1) < 0x90) || (first == 0xf4 && byte(1) >= 0x90) ||
                             first > 0xf4;
    return isForbidden ? 0 : length;
}

/// Looks from the expected field on, then at those before it.
const Field* FindField(const std::vector<Field>& fields, const Field* expected, std::string_view name) {
    const Field* end = fields.data() + fields.size();
    const Field* found = std::ranges::find(expected, end, name, &Field::name);
    if (found != end) return found;
    found = std::ranges::find(fields.data(), expected, name, &Field::name);
    return found == expected ? nullptr : found;
}

}  // namespace

void JsonReader::Read(const Type& type, void* value) {
    switch (type.kind) {
        case Type::Kind::Bool:
            *static_cast<bool*>(value) = ReadBool();
            break;
        case Type::Kind::Integer:
            if (!type.set(value, ReadInteger())) Fail("the number is too large");
            break;
        case Type::Kind::Enumeration: {
            const auto number = ReadInteger();
            if (!std::in_range<int>(number)) Fail("the number is too large");
            *static_cast<int*>(value) = static_cast<int>(number);
            break;
        }
        case Type::Kind::Real:
            if (type.size == sizeof(float)) {
                *static_cast<float*>(value) = ReadReal<float>();
            } else {
                *static_cast<double*>(value) = ReadReal<double>();
            }
            break;
        case Type::Kind::Text:
            *static_cast<std::string*>(value) = ReadText();
            break;
        case Type::Kind::Time:
            if (!type.fromText(value, ReadText())) Fail("this is no time");
            break;
        case Type::Kind::Record:
            ReadRecord(type, value);
            break;
        case Type::Kind::Map:
            ReadMap(type, value);
            break;
        case Type::Kind::List:
            ReadList(type, value);
            break;
        case Type::Kind::Shared:
            type.resize(value, 1);
            Read(*type.item, type.items(value).first);
            break;
        case Type::Kind::Link:
        case Type::Kind::Local:
            Skip();
            break;
    }
}

void JsonReader::Finish() {
    PassBlanks();
    if (at_ != end_) Fail("something follows the value");
}

void JsonReader::ReadRecord(const Type& type, void* record) {
    const auto& fields = type.members().Fields();
    const Field* expected = fields.data();  // most texts hold the fields in their order
    const Field* field = nullptr;
    try {
        ForEachMember([&](std::string_view name) {
            field = FindField(fields, expected, name);
            if (!field) return Skip();
            expected = field + 1;
            Read(*field->type, field->In(record));
        });
    } catch (const std::exception& error) {
        if (!field) throw;
        throw std::runtime_error(Join(field->name, ": ", error.what()));
    }
}

void JsonReader::ReadMap(const Type& type, void* map) {
    ForEachMember([&](std::string_view name) {
        void* value = type.add(map, name);
        if (!value) Fail("a key does not fit");
        Read(*type.item, value);
    });
}

void JsonReader::ReadList(const Type& type, void* list) {
    std::size_t count = 0;
    type.resize(list, 0);
    ForEachElement([&] {
        type.resize(list, count + 1);
        void* item = static_cast<std::byte*>(type.items(list).first) + count * type.item->size;
        ++count;
        if (!TakeWord("null")) return Read(*type.item, item);
        if (type.item->kind == Type::Kind::Shared) type.item->resize(item, 1);
    });
}

bool JsonReader::ReadBool() {
    if (TakeWord("true")) return true;
    if (!TakeWord("false")) Fail("expected true or false");
    return false;
}

std::int64_t JsonReader::ReadInteger() {
    ExpectDigit();
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(at_, end_, number);
    if (error != std::errc()) Fail("the number is too large");
    if (end != end_ && (*end == '.' || *end == 'e' || *end == 'E')) {
        const double real = ReadReal<double>();
        if (std::abs(real) > 9e18 || real != std::trunc(real)) Fail("expected a whole number");
        return static_cast<std::int64_t>(real);
    }
    at_ = end;
    return number;
}

template <class Number>
Number JsonReader::ReadReal() {
    ExpectDigit();
    Number number = 0;
    const auto [end, error] = FromChars(at_, end_, number);
    if (error != std::errc()) {
        double wide = 1;  // too small for a float is 0
        if (FromChars(at_, end_, wide).ec != std::errc() || std::abs(wide) >= 1) {
            Fail("the number is too large");
        }
    }
    at_ = end;
    return number;
}

std::string_view JsonReader::ReadText() {
    PassBlanks();
    if (at_ == end_ || *at_ != '"') Fail("expected a text");
    const char* start = ++at_;
    bool isEscaped = false;
    for (;;) {
        PassPlainLetters();
        if (at_ == end_) Fail("a text does not end");
        if (*at_ == '"') break;
        if (!std::exchange(isEscaped, true)) unescaped_.clear();
        unescaped_.append(start, at_);
        Unescape();
        start = at_;
    }
    const char* stop = at_++;
    if (!isEscaped) return {start, stop};
    return unescaped_.append(start, stop);
}

void JsonReader::Skip() {
    PassBlanks();
    if (at_ == end_) Fail("a value is missing");
    if (*at_ == '{') {
        ForEachMember([this](std::string_view) { Skip(); });
    } else if (*at_ == '[') {
        ForEachElement([this] { Skip(); });
    } else if (*at_ == '"') {
        ReadText();
    } else if (!TakeWord("true") && !TakeWord("false") && !TakeWord("null")) {
        ReadReal<double>();
    }
}

template <class Step>
void JsonReader::ForEachMember(const Step& step) {
    Expect('{');
    if (Take('}')) return;
    if (++depth_ > deepest) Fail("the text is nested too deeply");
    do {
        const auto name = ReadText();
        Expect(':');
        if (!TakeWord("null")) step(name);
    } while (Take(','));
    Expect('}');
    --depth_;
}

template <class Step>
void JsonReader::ForEachElement(const Step& step) {
    Expect('[');
    if (Take(']')) return;
    if (++depth_ > deepest) Fail("the text is nested too deeply");
    do {
        step();
    } while (Take(','));
    Expect(']');
    --depth_;
}

void JsonReader::PassBlanks() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
}

bool JsonReader::Take(char letter) {
    PassBlanks();
    if (at_ == end_ || *at_ != letter) return false;
    ++at_;
    return true;
}

bool JsonReader::TakeWord(std::string_view word) {
    PassBlanks();
    if (!std::string_view(at_, end_).starts_with(word)) return false;
    at_ += word.size();
    return true;
}

void JsonReader::Expect(char letter) {
    if (!Take(letter)) Fail(Join("expected ", std::string(1, letter)));
}

void JsonReader::ExpectDigit() {
    PassBlanks();
    const char* first = at_ != end_ && *at_ == '-' ? at_ + 1 : at_;
    if (first == end_ || !IsDigit(*first)) Fail("expected a number");
}

/// Up to a quote, an escape or the end.
void JsonReader::PassPlainLetters() {
    for (; at_ != end_ && *at_ != '"' && *at_ != '\\';) {
        const auto code = static_cast<unsigned char>(*at_);
        const auto length = code < 0x20 ? 0 : code < 0x80 ? 1 : LengthOfLetter({at_, end_});
        if (length == 0) Fail("a text holds a letter that it must not");
        at_ += length;
    }
}

void JsonReader::Unescape() {
    if (++at_ == end_) Fail("a text does not end");
    switch (*at_++) {
        case 'b':
            unescaped_ += '\b';
            break;
        case 'f':
            unescaped_ += '\f';
            break;
        case 'n':
            unescaped_ += '\n';
            break;
        case 'r':
            unescaped_ += '\r';
            break;
        case 't':
            unescaped_ += '\t';
            break;
        case '"':
        case '\\':
        case '/':
            unescaped_ += at_[-1];
            break;
        case 'u': {
            unsigned code = ReadHex();
            if (code >= 0xd800 && code < 0xdc00 && std::string_view(at_, end_).starts_with("\\u")) {
                at_ += 2;
                const unsigned second = ReadHex();
                if (second < 0xdc00 || second >= 0xe000) Fail("half a letter");
                code = 0x10000 + ((code - 0xd800) << 10) + (second - 0xdc00);
            }
            if (code >= 0xd800 && code < 0xe000) Fail("half a letter");
            AppendUtf8(unescaped_, code);
            break;
        }
        default:
            Fail("an unknown escape");
    }
}

unsigned JsonReader::ReadHex() {
    unsigned code = 0;
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4)
        Fail("expected four digits");
    at_ += 4;
    return code;
}
