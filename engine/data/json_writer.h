#pragma once

#include "engine/data/json.h"

/// Writes any described value.
class JsonWriter {
public:
    explicit JsonWriter(JsonForm form) : form_(form) {}
    void Write(const Type& type, const void* value);

    std::string text;

private:
    void WriteRecord(const Type& type, const void* record);
    void WriteMap(const Type& type, const void* map);
    void WriteList(const Type& type, const void* list);
    void WriteText(std::string_view value);
    template <class Number>
    void WriteNumber(Number number);

    bool IsLeftOut(const Type& type) const;
    void Open(char bracket);
    void Next(bool isFirst);
    void Close(char bracket, bool isEmpty);

    const JsonForm form_;
    int depth_ = 0;
};
