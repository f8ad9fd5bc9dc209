#pragma once

#include <set>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "engine/object/world.h"

/// What is wrong with the texts on the screen: the name of a key, a {0} that nobody has filled, letters that
/// do not fit into their rectangle.
class TextCheck {
public:
    static std::set<std::string> Faults() {
        std::set<std::string> faults;
        for (const auto* top : {&World::Scene(), &World::Kept()}) {
            for (const auto& text : top->GetAllBelow<Text>()) {
                if (!text->object->IsActive() || !text->IsEnabled()) continue;
                if (const auto fault = FaultOf(*text); !fault.empty())
                    faults.insert(Join(text->object->Path(), ": ", fault, ": ", text->text));
            }
        }
        return faults;
    }

private:
    static std::string FaultOf(Text& text) {
        for (const char* sign : {"{0}", "{1}", "{2}", "StringKey ", " is not defined"}) {
            if (text.text.find(sign) != std::string::npos) return "is not filled";
        }
        const auto rect = text.object->Get<RectTransform>();
        if (!rect || text.overflow == TextOverflow::Dots) return "";
        const auto room = rect->LocalRect();
        const auto size = SmallestSize(text, room.width);
        // Half a line stands out unseen: rectangles of single words are often drawn around the letters alone.
        const float much = text.fontSize * 0.5f;
        if (size.x > room.width + much) return Join("is too wide by ", Whole(size.x - room.width));
        if (size.y > room.height + much) return Join("is too high by ", Whole(size.y - room.height));
        return "";
    }

    static std::string Whole(float number) { return std::to_string(static_cast<int>(number)); }

    static Vec2 SmallestSize(Text& text, float width) {
        if (text.overflow != TextOverflow::Shrink) return text.PreferredSize(width);
        const float fontSize = std::exchange(text.fontSize, std::min(text.fontSize, text.minSize));
        const auto size = text.PreferredSize(width);
        text.fontSize = fontSize;
        return size;
    }
};
