/*
 * Plays a whole trial match frame by frame without waiting for real time and measures it. The
 * constructor builds the scene, sets its options and runs frames until play begins; each RunFrame
 * then lets the simulated player act, advances the game and looks at the bots. A Witness in the
 * scene counts deaths by weapon from the hit messages. The destructor puts static state of the
 * game back, so that another match can follow in the same process.
 */
#include "tests/whole_match.h"

#include "engine/application.h"
#include "engine/data/text.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/common/common_utils.h"
#include "game/core/addressable_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/match_records.h"
#include "game/devtools/trial_match.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/game_popup.h"
#include "game/weapons/character_item_in_gameplay.h"

namespace {

/// Hears of every death by a weapon.
class Witness : public Component {
public:
    void OnHit(int, const std::string& message) {
        const auto hit = FromJson<PlayerHitNews>(message);
        // A hit that leaves health, or that names no item, is no death by a weapon and gets no
        // look.
        const auto look = hit.HP > 0 || hit.SI <= 0 ? nullptr : ItemLook(hit.SI);
        const auto weapon = look && look->Prefab ? look->Prefab->Get<CharacterItemInGameplay>() : nullptr;
        if (weapon) ++(*kills)[weapon->subItemType];
    }
    // Points to the map of the WholeMatch; set before the listener is added, so that no message
    // finds it null.
    std::map<SubItemType, int>* kills = nullptr;
};

}  // namespace

COMPONENT(Witness)

WholeMatch::WholeMatch(ClassType playerClass, int level, int mapIndex, GameMode mode) {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_NotLoad;
    BuildFromFile("scenes/Trial.scene", World::Scene());
    // The options are set before WaitForBegin runs the first frames.
    const auto trial = World::Scene().GetBelow<TrialMatch>();
    trial->playerClass = playerClass;
    trial->level = level;
    trial->mapIndex = mapIndex;
    trial->mode = mode;
    WaitForBegin();
}

void WholeMatch::WaitForBegin() {
    // Gives up after 900 frames of 0.02, which is 18 seconds of game time. hasBegun is false then,
    // and RunFrame ends at once.
    for (int i = 0; i < 900 && Gameplay::Current->State != GameplayState::Playing; ++i)
        Application::RunFrame(0.02f);
    hasBegun = Gameplay::Current->State == GameplayState::Playing;
    const auto witness = World::Scene().Add<Witness>();
    witness->kills = &kills;
    NetworkManager::Instance->AddMessageListener(NetworkKey::PlayerHit, {witness, &Witness::OnHit});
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
    GameManager::MapIndex = -1;
    AppState::HasServer = true;
    NetworkManager::PlayerData = nullptr;
}

// The higher score of the two, whichever team has it.
int WholeMatch::FirstScore() const {
    return std::max(Gameplay::Current->TeamScore1, Gameplay::Current->TeamScore2);
}
int WholeMatch::SecondScore() const {
    return std::min(Gameplay::Current->TeamScore1, Gameplay::Current->TeamScore2);
}

bool WholeMatch::RunFrame(float step) {
    if (Gameplay::Current->State != GameplayState::Playing) return false;
    // The player acts before the frame, so that the frame already takes it in; the bots are
    // watched after it, where it has left them.
    player_.Play(step);
    Application::RunFrame(step);
    WatchBots(step);
    seconds += step;
    return true;
}

void WholeMatch::WatchBots(float step) {
    const auto hasFought = [](const auto& entry) { return entry.second > 0; };
    // Zero means that nobody has fought yet, so the time is written down once.
    if (firstHit == 0 && std::ranges::any_of(Gameplay::Current->LastCombatTime, hasFought))
        firstHit = seconds;
    constexpr float spot = 0.5f;
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (player->PlayerKind() != IPlayerInGameplay::KindBot) continue;
        if (player->LifeState == PlayerLifeState::Alive) WatchLife(*player->AsBot(), step);
        auto& stand = stands_[name];
        const Vec3 place = player->RootTransform()->Position();
        const bool fights = bool(player->AsBot()->object->Get<BotBrain>()->Target());  // snipers hold on
        // The distance is taken from where the stand began and not from the last frame. A bot that
        // creeps 0.2 m a frame starts anew at the third step, with 0.6 m.
        if (player->LifeState != PlayerLifeState::Alive || fights || Length(place - stand.place) > spot)
            stand = {.place = place};
        stand.seconds += step;
        if (stand.seconds <= longestStand) continue;
        longestStand = stand.seconds;
        longestStander = Join(name, " ", CommonUtils::ParseVector3ToString(place));
    }
}

// Each return leaves out a narrower case, so atWall is at most idle, and idle at most seconds.
void WholeMatch::WatchLife(const BotController& bot, float step) {
    auto& life = lives[static_cast<ClassType>(bot.PlayerData->CID)];
    life.seconds += step;
    const auto& brain = *bot.object->Get<BotBrain>();
    if (brain.Target() || bot.object->Get<BotMovement>()->IsMoving()) return;
    life.idle += step;
    constexpr float near = 2.5f;
    // Only the ground layer counts as a wall, so another player in front does not.
    const CastFilter ground{.layers = MaskOf(MatchLayer::Ground)};
    if (Physics::CastRay(bot.CenterPosition(), bot.object->Forward(), near, ground)) life.atWall += step;
}
