/*
 * Checks how held keys and short clicks reach Gameplay::Current as IsMoving and FireButtonsHeld.
 * The fixture adds the controls to the HUD, and Live switches the hero between dead and alive,
 * while the input comes from a person's key press or straight from the raw event queue.
 */
#include "game/player/desktop_controls.h"

#include "engine/input/key.h"
#include "tests/game/hud/hud_test.h"
#include "tests/player.h"

class DesktopControlsTest : public HudTest {
protected:
    DesktopControlsTest() { hud->object->Add<DesktopControls>(); }

    void Live(bool lives) const {
        hero->LifeState = lives ? PlayerLifeState::Alive : PlayerLifeState::Die_By_Shoot;
        if (!lives) GameEventHub::Trigger(GameEvent::Local_Player_Die);
        RunFrames(2);
    }
    Player person;
};

TEST_F(DesktopControlsTest, KnowsTheHeldKeysWhenTheHeroComesBack) {
    Live(false);
    person.PressKey('w');
    EXPECT_FALSE(Gameplay::Current->IsMoving);
    Live(true);
    EXPECT_TRUE(Gameplay::Current->IsMoving) << "nobody presses a key twice";

    Live(false);
    // The release waits in the queue until Live(true) runs frames, so it is handled only as he
    // comes back.
    rawEvents.push_back({.kind = RawEvent::Kind::KeyUp, .key = 'w'});
    Live(true);
    EXPECT_FALSE(Gameplay::Current->IsMoving) << "nobody holds a key any more";
}

TEST_F(DesktopControlsTest, AClickThatIsShorterThanAFrameShoots) {
    for (const auto kind : {RawEvent::Kind::KeyDown, RawEvent::Kind::KeyUp})
        rawEvents.push_back({.kind = kind, .key = Key::MouseLeft});
    RunFrames(1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 1);
    RunFrames(1);
    EXPECT_EQ(Gameplay::Current->FireButtonsHeld, 0);
}
