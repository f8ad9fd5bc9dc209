/*
 * Checks how PieceLook changes the look of a button while it is pressed or cannot be used, and how
 * it gives the first look back. The tests set isPressed and interactable directly instead of
 * sending touches, run a few frames, and compare the shape, group, texts and images of the piece
 * with the values in the scene. Changes that others make in the meantime have to survive the
 * return.
 */
#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "tests/engine/canvas/canvas_test.h"

namespace {

TEST_F(CanvasTest, APieceFollowsItsButton) {
    Open(R"(
Interface:
    Canvas
    Piece:
        RectTransform
        CanvasGroup
        Shape  lip = 8
        Button
        PieceLook  depth = 6, pale = {paint = #808080 #808080 #808080 #808080, content = #404040}
        Label:
            RectTransform
            Text  color = #ff0000, material = 2 #000000 0 #00000000
)");
    const auto button = Find<Button>("Interface/Piece");
    const auto shape = button->object->Get<Shape>();
    const auto label = Find<Text>("Interface/Piece/Label");
    // A copy, to tell the first paint from the pale one later.
    const auto paint = shape->paint;

    button->isPressed = true;
    RunFrames(3);
    // The press takes the depth of 6 from the lip of 8 and moves the content down by the same 6.
    EXPECT_NEAR(shape->lip, 2, 0.01f);
    EXPECT_NEAR(button->object->Get<CanvasGroup>()->offset.y, -6, 0.01f);
    // Losing its use ends the press as well: the lip returns to 8 although isPressed was never
    // reset here.
    button->interactable = false;  // while a finger holds it
    RunFrames(3);
    EXPECT_NEAR(shape->lip, 8, 0.01f);
    EXPECT_NE(shape->paint, paint);
    EXPECT_EQ(label->material.outline, 0);

    // No frame runs in here, so the first look must be back by the time the last SetActive
    // returns.
    const auto useAgain = [&] {
        button->object->SetActive(false);
        button->interactable = true;
        button->object->SetActive(true);
    };
    useAgain();
    EXPECT_EQ(shape->paint, paint);
    EXPECT_EQ(label->color, (Color{1, 0, 0}));
    EXPECT_EQ(label->material.outline, 2);

    button->interactable = false;
    RunFrames(1);
    // The label is now neither pale nor in its first red, and the return must not overwrite this
    // green.
    label->color = {0, 1, 0};
    useAgain();
    EXPECT_EQ(label->color, (Color{0, 1, 0})) << "painted meanwhile";
}

TEST_F(CanvasTest, APieceKeepsTheSizeThatItWasGiven) {
    Open(R"(
Interface:
    Canvas
    Piece:
        scale = 1.5 1.5 1.5
        RectTransform
        CanvasGroup
        Shape
        Button
        PieceLook  pressedScale = 0.9
)");
    const auto button = Find<Button>("Interface/Piece");
    const auto sizeWhen = [&](bool isPressed) {
        button->isPressed = isPressed;
        RunFrames(3);
        return button->object->LocalScale().x;
    };
    // The pressed scale multiplies the scale from the scene: 1.5 * 0.9 = 1.35.
    EXPECT_FLOAT_EQ(sizeWhen(true), 1.35f);
    EXPECT_FLOAT_EQ(sizeWhen(false), 1.5f);
    sizeWhen(true);
    button->object->SetLocalScale({2, 2, 2});  // while a finger holds it
    // The release goes to the new scale, not back to the 1.5 from before the press.
    EXPECT_FLOAT_EQ(sizeWhen(false), 2);
}

TEST_F(CanvasTest, ACooldownIsReadUnderAFinger) {
    Open(R"(
Interface:
    Canvas
    Piece:
        RectTransform
        CanvasGroup
        Shape
        Button
        PieceLook  neverPressed = Cooldown, pressed = {paint = #FFFFFF #FFFFFF #FFFFFF #FFFFFF, content = #000000}
        Picture:
            RectTransform
            Image  color = #FF0000
        Cooldown:
            RectTransform
            Image  color = #FF0000
)");
    const auto button = Find<Button>("Interface/Piece");
    button->isPressed = true;
    RunFrames(1);
    EXPECT_EQ(button->object->Find("Picture")->Get<Image>()->color, (Color{0, 0, 0}));
    // The child named in neverPressed keeps its red while its sibling takes the black of the
    // pressed content.
    EXPECT_EQ(button->object->Find("Cooldown")->Get<Image>()->color, (Color{1, 0, 0}));
}

}  // namespace
