#pragma once

#include "engine/data/json.h"

/// Reads a JSON text straight into described values, without a tree in between. Whatever the text holds, it
/// fills the value or throws.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : at_(text.data()), end_(text.data() + text.size()) {}

    void Read(const Type& type, void* value);
    /// Throws when something follows.
    void Finish();

private:
    void ReadRecord(const Type& type, void* record);
    void ReadMap(const Type& type, void* map);
    void ReadList(const Type& type, void* list);
    bool ReadBool();
    std::int64_t ReadInteger();
    template <class Number>
    Number ReadReal();
    /// Stays good until the next text is read.
    std::string_view ReadText();
    void Skip();

    // The step reads the value. It is not called for members that are null.
    template <class Step>
    void ForEachMember(const Step& step);
    template <class Step>
    void ForEachElement(const Step& step);

    void PassBlanks();
    bool Take(char letter);
    bool TakeWord(std::string_view word);
    void Expect(char letter);
    void ExpectDigit();
    void PassPlainLetters();
    void Unescape();
    unsigned ReadHex();

    const char* at_;
    const char* const end_;
    int depth_ = 0;
    std::string unescaped_;
};
