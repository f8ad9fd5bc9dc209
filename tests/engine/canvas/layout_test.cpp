/*
 * Checks where list and grid layouts put their children, how rectangles take the size of their
 * content, and how texts break, shrink or lose their end. A test opens a scene written as indented
 * text, changes fields of its components and reads rectangles or carets back. Most changes are
 * read back without running a frame, so a layout has to give fresh values as soon as it is asked.
 * Words has sizes that can be worked out by hand, and Places turns the rectangles of the children
 * into one string to compare.
 */
#include "engine/canvas/fit_content.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/grid_layout.h"
#include "engine/canvas/list_layout.h"
#include "engine/canvas/text.h"
#include "tests/engine/canvas/canvas_test.h"

/// Wants 10 units for each letter of its name and breaks lines 20 high.
class Words : public Graphic {
public:
    std::string words;

private:
    void Draw(CanvasPainter&) const override {}
    // At a width of 200, 24 letters are 240 long and give 200 by 20 * ceil(1.2) = 40. A shorter
    // text keeps its own length, so four letters give 40 by 20.
    Vec2 PreferredSize(float width) const override {
        const float length = 10 * static_cast<float>(words.size());
        return {std::min(length, width), 20 * std::ceil(length / width)};
    }
};
COMPONENT(Words, words)

class LayoutTest : public CanvasTest {
protected:
    // The left and upper edge of each child, and its size, as seen from the upper left corner of the parent.
    static std::string Places(std::string_view path) {
        const auto parent = Find(path);
        const Rect around = parent->ScreenRect();
        std::string places;
        parent->object->ForEachChild([&](const Object& child) {
            const Rect rect = child.Get<RectTransform>()->ScreenRect();
            // Screen rectangles count y upwards, so the distance from the top is the difference of
            // the two upper edges. Rounding to whole numbers turns 162.5 into 163.
            for (const float value :
                 {rect.xMin - around.xMin, around.YMax() - rect.YMax(), rect.width, rect.height})
                places += std::to_string(std::lround(value)) + " ";
            places += "| ";
        });
        return places;
    }
};

TEST_F(LayoutTest, ListsPlaceTheirChildren) {
    Open(R"(
Interface:
    Canvas
    Column:
        RectTransform  size = 300 500
        ListLayout  padding = 10 20 30 40, spacing = 5
        A:
            RectTransform  size = 50 100
        Hidden:
            active = false
            RectTransform
        B:
            RectTransform  size = 100 50, pivot = 0 1
        Badge:
            RectTransform  followsLayout = false, anchorMin = 1 1, anchorMax = 1 1, size = 10 10
)");
    const auto column = Find("Interface/Column")->object->Get<ListLayout>();
    // Places visits the children of the parent, so the inactive one is removed first, and a frame
    // runs before the children are read.
    Find("Interface/Column/Hidden")->object->Destroy();
    RunFrames(1);
    // A starts at the left and upper padding, B at 20 + 100 + 5 = 125 whatever its pivot. Badge
    // does not follow the layout: its middle sits on the upper right corner, at 300 - 5 and -5.
    EXPECT_EQ(Places("Interface/Column"), "10 20 50 100 | 10 125 100 50 | 295 -5 10 10 | ");
    column->align = {1, 0.5f};
    column->stretches = true;
    // Stretched children are 300 - 10 - 30 = 260 wide, which leaves the horizontal alignment
    // nothing to move. Vertically 440 - 155 = 285 is spare, and half of it below the padding of 20
    // gives 162.5.
    EXPECT_EQ(Places("Interface/Column"), "10 163 260 100 | 10 268 260 50 | 295 -5 10 10 | ");
    column->isHorizontal = column->shares = true;
    // Both share 260 - 5, so each is 127.5 wide and the second starts at 10 + 127.5 + 5 = 142.5.
    EXPECT_EQ(Places("Interface/Column"), "10 20 128 440 | 143 20 128 440 | 295 -5 10 10 | ");
}

TEST_F(LayoutTest, GridsBreakTheirRows) {
    Open(R"(
Interface:
    Canvas
    Grid:
        RectTransform  size = 340 500
        GridLayout  cellSize = 100 50, spacing = 10 20
        A:
            RectTransform
        B:
            RectTransform
        C:
            RectTransform
        D:
            RectTransform
)");
    // Three cells need 320 of the 340 units and a fourth would need 430, so D begins a row at 50 +
    // 20 = 70.
    EXPECT_EQ(Places("Interface/Grid"), "0 0 100 50 | 110 0 100 50 | 220 0 100 50 | 0 70 100 50 | ");
    const auto grid = Find("Interface/Grid")->object->Get<GridLayout>();
    // Two cells of 120 fit with their gap, as three would need 380. They then widen to (340 - 10)
    // / 2 = 165, and the height keeps the proportion: 165 * 60 / 120 = 82.5.
    EXPECT_EQ(grid->FillRows({120, 60}), 2);
    EXPECT_EQ(grid->cellSize, Vec2(165, 82.5f));
    grid->cellSize = {100, 50};
    // A fixed number of columns breaks the row after B, although a third cell would fit.
    grid->columns = 2;
    EXPECT_EQ(Places("Interface/Grid"), "0 0 100 50 | 110 0 100 50 | 0 70 100 50 | 110 70 100 50 | ");
}

// Inside the call that shows them, too.
TEST_F(LayoutTest, RectanglesGrowWithTheirContent) {
    Open(R"(
Interface:
    Canvas
    List:
        active = false
        RectTransform  size = 200 0, pivot = 0.5 1
        FitContent  width = false
        ListLayout  spacing = 10, stretches = true
        Long:
            RectTransform
            FitContent  width = false
            Words  words = "twenty-four letters here"
        Short:
            RectTransform
            FitContent
            Words  words = "four"
)");
    const auto list = Find("Interface/List");
    list->object->SetActive(true);
    // The height is 40 + 10 + 20 = 70, and with the pivot at the upper edge it grows downwards, to
    // -70. No frame has run since the list was shown.
    EXPECT_EQ(list->LocalRect(), (Rect{-100, -70, 200, 70}));
    // Short fits its own width too, so it stays 40 wide in a list that stretches its children.
    EXPECT_EQ(Places("Interface/List"), "0 0 200 40 | 0 50 40 20 | ");
    Find<Words>("Interface/List/Long")->words = "one line";
    // Eight letters are 80 long and need one line: 20 + 10 + 20 = 50.
    EXPECT_EQ(list->LocalRect().height, 50);
}

TEST_F(LayoutTest, RowsOfANarrowerListGrowAtOnce) {
    Open(R"(
Interface:
    Canvas
    List:
        RectTransform  size = 300 0
        FitContent  width = false
        ListLayout  stretches = true
        Row:
            RectTransform
            FitContent  width = false
            ListLayout  isHorizontal = true, shares = true
            Long:
                RectTransform
                FitContent  width = false
                Words  words = "twenty-four letters here"
)");
    const auto list = Find("Interface/List");
    EXPECT_EQ(list->LocalRect().height, 20);
    // The new width has to pass down through Row to Long before the height can come back up: 240
    // units fit in one line at 300, but take two at 200.
    list->size.x = 200;
    EXPECT_EQ(list->LocalRect().height, 40);
}

TEST_F(LayoutTest, TextsShrinkBeforeTheyAreCut) {
    // The target is absolute because a relative one would be resolved from the folder that holds
    // the link. The link is made before the scene with its texts is opened.
    std::filesystem::create_directory_symlink(std::filesystem::absolute("content/fonts"),
                                              contentFolder + "/fonts");
    Open(R"(
Interface:
    Canvas
    Label:
        RectTransform  size = 120 200
        Text  text = "Tambah", fontSize = 40, overflow = Shrink
    Lines:
        RectTransform  size = 200 100
        Text  text = "Name: LeoStorm5327", fontSize = 30, overflow = Shrink, minSize = 18, maxLines = 2
    State:
        RectTransform  size = 130 80
        Text  text = "Bertanding", fontSize = 31, overflow = Shrink
    Name:
        RectTransform  size = 210 44
        Text  text = "MasterWarriorX", fontSize = 34, overflow = Dots, breaksLines = false
    Message:
        RectTransform  size = 260 44
        Text  text = "Who comes along into the next match?", fontSize = 34, overflow = Dots
)");
    for (const auto* word : {"Interface/Label", "Interface/State"}) {
        const auto text = Find<Text>(word);
        // Equal lower edges of the first and the last letter mean that the word was not broken.
        EXPECT_EQ(text->CaretAt(0).yMin, text->CaretAt(text->text.size() - 1).yMin) << text->text;
    }
    const auto name = Find<Text>("Interface/Name"), message = Find<Text>("Interface/Message");
    // Caret 13 stands before the X and caret 14 behind it, so a gap between them shows that the X
    // was laid out.
    EXPECT_GT(name->CaretAt(14).xMin, name->CaretAt(13).xMin) << "its last letter is there";
    // The final question mark takes up no width, so the end of this text has been cut.
    EXPECT_EQ(message->CaretAt(36).xMin, message->CaretAt(35).xMin);
    EXPECT_GT(message->CaretAt(0).height, name->CaretAt(0).height) << "smaller letters would not help";
    const auto lines = Find<Text>("Interface/Lines");
    EXPECT_LT(lines->CaretAt(17).xMin, lines->CaretAt(18).xMin) << "its end is lost";
}

TEST_F(LayoutTest, LinesEndBetweenPhrasesAndNeverAmidALongName) {
    std::filesystem::create_directory_symlink(std::filesystem::absolute("content/fonts"),
                                              contentFolder + "/fonts");
    Open(R"(
Interface:
    Canvas
    Tip:
        RectTransform  size = 376 112
        Text  text = "กดค้างเพื่อยิง ลากเพื่อเล็ง", font = "Title", fontSize = 40, align = Left
    Question:  // its last word would stand alone
        RectTransform  size = 760 200
        Text  text = "WWMWWMWWMWWMWW is your friend already.", fontSize = 38
)");
    // The end is exclusive, as in a substring, so the last index compared is end - 1.
    const auto isOnOneLine = [](const Ref<Text>& text, std::size_t begin, std::size_t end) {
        return text->CaretAt(begin).yMin == text->CaretAt(end - 1).yMin;
    };
    const auto tip = Find<Text>("Interface/Tip"), question = Find<Text>("Interface/Question");
    const auto blank = tip->text.find(' ');
    EXPECT_TRUE(isOnOneLine(tip, 0, blank));
    EXPECT_TRUE(isOnOneLine(tip, blank + 1, tip->text.size()));
    // Without this check the two above would also pass if the whole tip stood on one line.
    EXPECT_FALSE(isOnOneLine(tip, 0, tip->text.size()));
    EXPECT_TRUE(isOnOneLine(question, 0, question->text.find(' ')));
}
