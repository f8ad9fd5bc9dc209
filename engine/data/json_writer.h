#pragma once

#include "engine/data/json.h"

/// Writes any described value at the end of a text.
class JsonWriter {
public:
    JsonWriter(JsonForm form, std::string& text) : form_(form), text_(text) {}
    void Write(const Type& type, const void* value);
    /// Without the fields that are as in the fresh one, which is used up.
    void WriteShort(const Type& type, const void* value, void* fresh);

private:
    void WriteRecord(const Type& type, const void* record);
    void WriteMap(const Type& type, const void* map);
    void WriteList(const Type& type, const void* list);
    void WriteText(std::string_view value);
    template <class Number>
    void WriteNumber(Number number);

    void WriteShortRecord(const Type& type, const void* record, void* fresh);

    bool IsLeftOut(const Type& type) const;
    bool IsSame(const Type& type, const void* one, const void* other) const;
    void Open(char bracket);
    void Next(bool isFirst);
    void Close(char bracket, bool isEmpty);

    const JsonForm form_;
    std::string& text_;
    int depth_ = 0;
};
