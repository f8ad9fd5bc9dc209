#pragma once

#include "engine/data/math.h"
#include "engine/object/ref.h"

/// For properties that react to real changes only: each stores the value and says whether it is another one.
class SetPropertyHelper {
public:
    static bool SetColor(Color& field, Color value) { return SetStruct(field, value); }

    template <class Value>
    static bool SetStruct(Value& field, std::type_identity_t<Value> value) {
        if (field == value) return false;
        field = value;
        return true;
    }

    template <class Target>
    static bool SetClass(Ref<Target>& field, std::type_identity_t<Ref<Target>> value) {
        return SetStruct(field, value);
    }
};
