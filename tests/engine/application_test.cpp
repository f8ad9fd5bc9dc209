/*
 * Pins down the order of the steps within a frame. A witness component records the name of each
 * step as it is called, and helpers on the same pane and beside it bring about the layout, the
 * clip and the zone. The first frame shows the steps that need no waiting; the second adds a
 * touch, a network call, a destruction and whatever the witness began when it started.
 */
#include "engine/application.h"

#include "engine/animation/model_animator.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/touch_handlers.h"
#include "engine/input/raw_event.h"
#include "engine/net/network_thread.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/delayed_call.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "engine/time/tween.h"
#include "tests/player.h"
#include "tests/world_test.h"

namespace {

// The steps of a frame, each only the last time.
std::string told;
// A repeated step moves to the end: after "physics,zone," another "physics" leaves
// "zone,physics,". A frame may hold several physics steps, and the result must not depend on their
// number. No name may be part of another, or the search would cut the wrong one.
void Tell(const std::string& step) {
    if (const auto before = told.find(step); before != told.npos) told.erase(before, step.size() + 1);
    told += step + ",";
}

}  // namespace

class FrameWitness : public Component, public PressHandler {
public:
    void Step() { Tell("animation"); }  // called by a clip
    void Meet() { Tell("zone"); }

private:
    void OnPointerDown(const Touch&) override { Tell("touch"); }
    // All four are begun in the first frame and due in the second: two wait for the next frame,
    // the call for 0.01 seconds.
    void OnStarted() override {
        Wait();
        Work();
        CallAfter(0.01f, {this, [] { Tell("call"); }});
        Tween::Run({this, [] { Tell("tween"); }}, {});
    }
    void FixedUpdate() override { Tell("physics"); }
    void Update() override { Tell("update"); }
    void LateUpdate() override { Tell("late"); }
    void OnDestroyed() override { Tell("destruction"); }

    Routine Wait() {
        co_await NextFrame();
        Tell("routine");
    }
    Task<> Work() {
        co_await NextFrame();
        Tell("task");
    }
};
// Step is named here because a clip finds it by its name.
COMPONENT(FrameWitness, Step)

class FramePane : public Graphic {
    void Draw(CanvasPainter&) const override {}
};
COMPONENT(FramePane)

class FrameLayout : public Layout {
    Vec2 ContentSize(Vec2) const override { return {}; }
    void Arrange(Vec2) const override { Tell("canvas"); }
};
COMPONENT(FrameLayout)

using ApplicationTest = WorldTest;

TEST_F(ApplicationTest, AFrameHasOneOrder) {
    contentFolder = "tests/data";
    const auto screen = Object::Create("screen");
    screen->Add<Canvas>();
    const auto pane = Object::Create("pane", screen);
    pane->Add<RectTransform>();
    pane->Add<FramePane>();
    pane->Add<FrameLayout>();
    const auto witness = pane->Add<FrameWitness>();

    const auto model = Object::Create("model", pane);
    model->SetActive(false);
    const auto animator = model->Add<ModelAnimator>();
    animator->model = "gunner.glb";
    animator->controller = "gunner.animator";
    model->SetActive(true);
    animator->Set("IsMoving");

    const auto zone = Object::Create("zone")->Add<SphereCollider>();
    zone->isTrigger = true;
    // Zone and ball are both left where they were created, so they overlap from the start and the
    // zone has something to report.
    zone->stayed.Add({witness, &FrameWitness::Meet});
    const auto ball = Object::Create("ball");
    ball->Add<SphereCollider>();
    ball->Add<Body>();

    RunFrames(1, 0.05f);
    // Empties the record as well, so that the second frame is judged alone.
    EXPECT_EQ(std::exchange(told, {}), "physics,zone,update,late,canvas,");  // what it began can wait
    const Player player;                                                     // lifts the finger
    rawEvents.push_back(
        {.kind = RawEvent::Kind::FingerDown, .position = pane->Get<RectTransform>()->ScreenRect().Center()});
    NetworkThread::Get().Tell([] { Tell("network"); });
    // Asked for before the frame, yet the pane still has to go through all of it: its destruction
    // comes last.
    pane->Destroy();
    RunFrames(1, 0.2f);
    EXPECT_EQ(told,
              "touch,network,physics,zone,update,routine,task,call,tween,animation,late,canvas,destruction,");
}
