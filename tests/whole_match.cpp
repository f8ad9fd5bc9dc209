#include "tests/whole_match.h"

#include "engine/application.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/navigation/navigation.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/bots/patrol_setup.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/devtools/trial_match.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay_controller.h"
#include "game/match/match_layers.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/startup/addressable_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/ui/game_popup.h"

WholeMatch::WholeMatch(ClassType playerClass, int level, int mapIndex, GameMode mode) {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_NotLoad;
    BuildFromFile("scenes/Trial.scene", World::Scene());
    const auto trial = World::Scene().GetBelow<TrialMatch>();
    trial->playerClass = playerClass;
    trial->level = level;
    trial->mapIndex = mapIndex;
    trial->mode = mode;
    WaitForBegin();
}

void WholeMatch::WaitForBegin() {
    for (int i = 0; i < 900 && GameplayController::State != GameplayState::Playing; ++i)
        Application::RunFrame(0.02f);
    hasBegun = GameplayController::State == GameplayState::Playing;
}

WholeMatch::~WholeMatch() {
    GamePopup::CloseAll(false);
    Application::Close();
    AddressableManager::ReleaseAllAssets();
    GameEventHub::ClearAll();
    GameEventHub::ClearEvent(GameEvent::Start_Change_Scene);
    GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
    ChangeSceneManager::CurrentSceneType = SceneType::Loading;
    ChangeSceneManager::IsChangingScene = false;
    GameplayController::HasServer = true;
    NetworkManager::PlayerData = nullptr;
}

int WholeMatch::FirstScore() const {
    return std::max(GameplayController::TeamScore1, GameplayController::TeamScore2);
}
int WholeMatch::SecondScore() const {
    return std::min(GameplayController::TeamScore1, GameplayController::TeamScore2);
}

bool WholeMatch::RunFrame(float step) {
    if (GameplayController::State != GameplayState::Playing) return false;
    PlayAlong(step);
    Application::RunFrame(step);
    WatchBots(step);
    seconds += step;
    return true;
}

// Shoots at the nearest enemy that has been in view for a moment, stepping from side to side; otherwise runs
// from place to place.
void WholeMatch::PlayAlong(float step) {
    constexpr float reaction = 0.3f, farthest = 40, misses = 2;  // seconds, metres, degrees
    const auto& hero = GameplayController::LocalPlayer;
    const auto& camera = CameraFollowPlayer::Instance;
    const auto& hud = GameplayUi::Instance;
    if (!hero || hero->LifeState != PlayerLifeState::Alive || !camera || !hud) {
        isFiring_ = false;
        way_.clear();
        return;
    }
    const Vec3 eye = hero->CenterPosition(), ahead = camera->mainCamera->object->Forward();
    Ref<IPlayerInGameplay> target;
    float nearest = farthest;
    for (const auto& [name, player] : GameplayController::Players) {
        if (player->TeamId == hero->TeamId || player->LifeState != PlayerLifeState::Alive) continue;
        const Vec3 there = player->CenterPosition();
        const float distance = Length(there - eye);
        if (distance >= nearest || Dot(Unit(there - eye), ahead) < 0.5f ||
            Physics::CastLine(eye, there, {.layers = MaskOf(MatchLayer::Ground)}))
            continue;
        nearest = distance;
        target = player;
    }
    seenFor_ = target ? seenFor_ + step : 0;
    strafeFor_ -= step;
    if (strafeFor_ <= 0) {
        strafeFor_ = Random::Between(0.5f, 1.2f);
        side_ = -side_;
        error_ = Random::InUnitCircle() * misses;
    }
    const bool fires = seenFor_ > reaction;
    if (fires != std::exchange(isFiring_, fires))
        fires ? hud->OnFireButtonPressed(1) : hud->OnFireButtonReleased(1);

    const auto stick = hud->object->GetBelow<VariableJoystick>();
    Vec3 look = ahead;
    Vec2 lean{0, 1};
    if (target) {
        look = target->CenterPosition() - camera->mainCamera->object->Position();
        lean = {side_, 0.3f};
        way_.clear();
    } else {
        replanIn_ -= step;
        if (way_.empty() || replanIn_ <= 0) {
            const auto place = PatrolSetup::Instance->GetRandomGlobalPoint();
            way_ = Navigation::FindPath(hero->object->Position(), place->Position());
            replanIn_ = 8;
        }
        while (!way_.empty() && Length(Level(way_.front() - hero->object->Position())) < 0.7f)
            way_.erase(way_.begin());
        if (!way_.empty()) look = Level(way_.front() - hero->object->Position());
    }
    Vec3 angles = ToAngles(Look(look));
    if (target) angles = angles + Vec3{error_.x, error_.y, 0};
    camera->SteerTowards(angles, std::min(step * 10, 1.f));
    if (!stick) return;
    if (!GameplayUi::IsMoving) stick->onBeginDragCallback();
    stick->Lean(lean);
}

void WholeMatch::WatchBots(float step) {
    const auto hasFought = [](const auto& entry) { return entry.second > 0; };
    if (firstHit == 0 && std::ranges::any_of(GameplayController::LastCombatTime, hasFought))
        firstHit = seconds;
    constexpr float spot = 0.5f;
    for (const auto& [name, player] : GameplayController::Players) {
        if (player->PlayerKind() != IPlayerInGameplay::KindBot) continue;
        auto& stand = stands_[name];
        const Vec3 place = player->RootTransform()->Position();
        if (player->LifeState != PlayerLifeState::Alive || Length(place - stand.place) > spot)
            stand = {.place = place};
        stand.seconds += step;
        if (stand.seconds <= longestStand) continue;
        longestStand = stand.seconds;
        longestStander = Join(name, " ", CommonUtils::ParseVector3ToString(place));
    }
}
