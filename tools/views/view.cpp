/*
 * Turns a match into a MatchView, texts under names, so that different sights of the same match
 * can be compared entry by entry. SeeMatch reads the running game and ViewOf a MatchStateReply;
 * where both speak of the same thing they use the same key. ToText and ReadView carry a view as
 * lines of text, and IsSame compares two values with some room for numbers. SeeFaultsOfScreen
 * works otherwise: it holds the HUD against the game behind it and returns just what differs.
 * Reading the game or the screen needs a current Gameplay.
 */
#include "tools/views/view.h"

#include "engine/animation/model_animator.h"
#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_item_ui.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hp_bar_item.h"
#include "game/hud/item_slots.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/player/player_body.h"
#include "game/player/player_effects.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"
#include "rules/game_modes.h"

namespace {

// The one format for scores, so that SeeMatch, SeeResult and ViewOf can be compared; IsSame takes
// it apart again at the slashes.
std::string ScoreWord(int kills, int deaths, int assists, int points) {
    return Format("{0}/{1}/{2}/{3}", kills, deaths, assists, points);
}

bool IsSeen(const Shared<Material>& material) {
    constexpr float faint = 0.15f;  // those near the camera are less so
    // A material without this texture counts as seen whatever its opacity.
    return !material->GetTexture("_AlbedoTexture") || material->GetFloat("_Opacity") > faint;
}

void SeeBody(MatchView& view, const std::string& name, const IPlayerInGameplay& player) {
    const auto& root = player.RootTransform();
    view[name + " place"] = CommonUtils::ParseVector3ToString(root->Position());
    view[name + " is shown"] = root->IsActive() ? "yes" : "no";
    view[name + " weapon"] = player.CurrentWeapon ? std::to_string(player.CurrentWeapon->WeaponIndex) : "";
    std::string inHand, effects;
    // Lists each weapon that is active, so two at once show as two numbers beside the one of
    // CurrentWeapon.
    for (const auto& weapon : player.Weapons)
        if (weapon->object->IsActive()) inHand += Format("{0} ", weapon->WeaponIndex);
    view[name + " in hand"] = inHand;
    view[name + " flight"] = NameOf(player.CurrentFlyState);
    view[name + " is latent"] = player.IsLatent ? "yes" : "no";
    view[name + " has shield"] = player.MaxShieldHp > 0 ? "yes" : "no";
    if (const auto& around = root->GetBelow<PlayerEffects>()) {
        around->object->ForEachChild([&](Object& effect) {
            const bool isShort = around->jumpFx == Ref(&effect);  // it stays, but burns out
            if (effect.IsActive() && !isShort) effects += effect.name + " ";
        });
    }
    view[name + " effects"] = effects;
    int layers = 0;                                        // those who are protected glow by one more
    // One material that can be seen is enough. Latent players and the local one count as visible
    // from the start, however faint their bodies are.
    bool isVisible = player.IsLatent || player.IsLocal();  // whom the camera may look through
    for (const auto& skin : root->GetAllBelow<SkinnedMeshRenderer>()) {
        if (!skin->IsEnabled() || !skin->object->IsActive()) continue;
        layers += static_cast<int>(skin->Materials().size());
        isVisible |= std::ranges::any_of(skin->Materials(), IsSeen);
    }
    view[name + " layers"] = std::to_string(layers * 10);
    view[name + " is visible"] = isVisible ? "yes" : "no";
    const auto parts = root->Get<PlayerBody>();
    view[name + " can be hit"] = parts->moveCollider->IsEnabled() ? "yes" : "no";
    const bool isMarked = parts->highlightEffect && parts->highlightEffect->IsEnabled();
    const bool isEnemy = player.TeamId != Gameplay::Current->LocalTeamId && !player.IsLatent;
    // Right is an outline on enemies who are not latent, and none on others. The view holds this
    // verdict and not the outline itself, which differs between clients of different teams for the
    // same player.
    view[name + " is outlined"] = isMarked == isEnemy ? "rightly" : "wrongly";
    const auto body = root->GetBelow<ModelAnimator>();
    // Without an animator the keys for pose and motion are missing, not empty.
    if (!body) return;
    view[name + " pose"] = Format("{0}, {1}", body->Current(0), body->Current(1));
    std::string motion;
    for (const char* word : {"IsMoving", "IsGrounded", "IsFalling", "IsSpinning", "IsShooting", "Fly_State",
                             "Skill_ID", "Weapon_ID"})
        motion += Format("{0} {1} ", word, static_cast<int>(body->Get(word)));
    view[name + " motion"] = motion;
}

std::string TextAt(const Object& hud, const std::string& place) { return hud.Find(place)->Get<Text>()->text; }

/// By the marks that lead there.
std::string OwnerOfGoal(const std::string& mark) {
    // The index is the answer: 0 for free, 1 for blue, 2 for red, and 3 for any other picture.
    // SeeMatch puts it behind the ZoneState.
    static const std::array<Shared<Texture>, 3> pins{Texture::Load("pictures/pins/free.png"),
                                                     Texture::Load("pictures/pins/blue.png"),
                                                     Texture::Load("pictures/pins/red.png")};
    const auto& sprite = GameplayUi::Instance->object->Find("Match/Goals/" + mark)->Get<Image>()->sprite;
    return std::to_string(std::ranges::find(pins, sprite) - pins.begin());
}

/// Of friends, and of whom he aims at.
void SeeHealthBars(MatchView& faults, const Object& hud) {
    for (const auto& bar : hud.GetAllBelow<HpBarItem>()) {
        const auto name = TextAt(*bar->object, "Name");
        const bool isThing = name.find("index=6") != name.npos || name.find("index=7") != name.npos;
        if (!bar->object->IsActive() || isThing) continue;
        // The player's name is what follows the last space; without a space, npos + 1 is 0 and the
        // whole text is taken.
        const auto player = Gameplay::Current->FindPlayer(name.substr(name.rfind(' ') + 1));
        const bool isAlive = player && player->LifeState == PlayerLifeState::Alive;
        // A bar that is still active for somebody dead or unknown is a fault whatever it shows,
        // with 0 as the right value. For the living 0.02 is let pass: 0.5 shown at 75 of 100 gives
        // "50 % instead of 75".
        const float health = isAlive ? player->Hp / static_cast<float>(player->MaxHp) : 0;
        const float shown = bar->object->Find("Health")->Get<Slider>()->Value();
        if (!isAlive || std::abs(shown - health) > 0.02f)
            faults["bar of " + name] =
                Format("{0} % instead of {1}", static_cast<int>(shown * 100), static_cast<int>(health * 100));
    }
}

}  // namespace

MatchView SeeFaultsOfScreen() {
    MatchView faults;
    const auto& match = *Gameplay::Current;
    const auto& hero = match.LocalPlayer;
    // An empty result can also mean that there was nothing to judge: no HUD, or no living hero.
    if (!GameplayUi::Instance || !hero || hero->LifeState != PlayerLifeState::Alive) return faults;
    const auto& hud = *GameplayUi::Instance->object;
    const auto expect = [&](const std::string& what, const std::string& shown, const std::string& right) {
        if (shown != right) faults["screen, " + what] = Join("'", shown, "' instead of '", right, "'");
    };
    // Rounded up, so a hero with 0.4 left has to show 1, not 0. The markup is part of the text
    // that is compared.
    expect("health", TextAt(hud, "Match/Hero/Information/Value"),
           Format("{0}<size=75%>/{1}", static_cast<int>(std::ceil(hero->Hp)), hero->MaxHp));
    // Exactly half counts as weak: 50 of 100 does, 51 does not.
    const bool isWeak = hero->Hp * 2 <= static_cast<float>(hero->MaxHp);
    expect("weakness", hud.Find("Match/Hero/Weak")->IsActive() ? "yes" : "no", isWeak ? "yes" : "no");
    const auto goal = GoalOf(AppState::CurrentGameMode);
    const std::string plate = goal == Goal::Zone    ? "Match/Score/Zone/"
                              : goal == Goal::Flags ? "Match/Score/Flags/"
                                                    : "Match/Score/Fight/";
    // A second that has begun counts whole: 61.2 left become 62 and must read 01:02.
    const int left = static_cast<int>(std::ceil(match.TimeLeft));
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    expect("clock", TextAt(hud, plate + "Time/Label"), twoDigits(left / 60) + ":" + twoDigits(left % 60));
    const auto scoring = ScoringOf(AppState::CurrentGameMode, *RemoteConfigManager::Config);
    expect("score 1", TextAt(hud, plate + "TeamA/Score"), std::to_string(scoring.Shown(match.TeamScore1)));
    expect("score 2", TextAt(hud, plate + "TeamB/Score"), std::to_string(scoring.Shown(match.TeamScore2)));
    const auto slots = hud.Get<ItemSlots>();
    for (const auto& weapon : hero->Weapons) {
        const auto& slot = slots->BarSlot(slots->SlotOfWeapon(weapon->WeaponIndex));
        // Empty slots and blades are passed over before their Amount is read.
        if (!slot->ItemData || KindOf(slot->ItemData->SubItemType).attack == Attack::Blade) continue;
        expect(Format("ammunition of {0}", weapon->WeaponIndex), TextAt(*slot->object, "Amount"),
               std::to_string(weapon->Ammo));
    }
    SeeHealthBars(faults, hud);
    return faults;
}

MatchView SeeMatch() {
    MatchView view;
    const auto& match = *Gameplay::Current;
    for (const auto& [name, player] : match.Players) {
        if (!player) continue;
        const bool isAlive = player->LifeState == PlayerLifeState::Alive;
        // Fractions are cut off, so 45.7 becomes 45. The dead get 0 whatever Hp says.
        view[name + " health"] = std::to_string(isAlive ? static_cast<int>(player->Hp) : 0);
        view[name + " is protected"] = player->IsImmortal ? "yes" : "no";
        view[name + " team"] = std::to_string(player->TeamId);
        if (isAlive) SeeBody(view, name, *player);
    }
    for (const auto& [name, score] : match.Book.scores)
        view[name + " score"] = ScoreWord(score->K, score->D, score->A, score->MP);
    for (const auto& [name, machine] : match.MachineHeals) {
        // Machines that are not active leave no key at all, and so do snares below; a missing key
        // is how the view tells that one is gone.
        if (!machine || !machine->IsActive) continue;
        view[name + " machine"] = std::to_string(machine->Hp);
        view[name + " machine at"] = CommonUtils::ParseVector3ToString(machine->object->Position());
    }
    for (const auto& [name, snare] : match.Snares)
        if (snare && snare->IsActive)
            view[name + " snare at"] = CommonUtils::ParseVector3ToString(snare->object->Position());
    view["teams"] = Format("{0}/{1}", match.TeamScore1, match.TeamScore2);
    // A quarter of the seconds, so that the half which IsSame lets pass means two seconds.
    view["time left"] = std::to_string(match.TimeLeft / 4);
    const auto goal = GoalOf(AppState::CurrentGameMode);
    const auto& map = MapInfo::Instance;
    if (goal == Goal::Zone)
        view["zone"] = Format("{0}/{1}", map->contentionPoint->ZoneState, OwnerOfGoal("Zone/Marker"));
    // Flags count from 0 and their markers on the HUD from 1, so flag 0 is read from Marker1. In
    // other modes the loop does not run.
    for (int i = 0; goal == Goal::Flags && i < 4; ++i)
        view[Format("flag {0}", i)] = Format("{0}/{1}", map->GetOccupyPoint(i)->ZoneState,
                                             OwnerOfGoal(Format("Flags/Marker{0}", i + 1)));
    return view;
}

MatchView SeeResult() {
    const auto result = NetworkManager::Instance->MatchResultRespondData;
    if (!result) return {};
    MatchView view{{"winner", std::string(NameOf(result->W))}};
    for (const auto& score : result->LP)
        view[score->N + " result"] = ScoreWord(score->K, score->D, score->A, score->MP);
    return view;
}

// Gives fewer keys than SeeMatch, nothing about bodies, weapons or the time left, so a key that is
// missing here does not by itself mean a difference.
MatchView ViewOf(const MatchStateReply& state) {
    MatchView view;
    for (const auto& fighter : state.Fighters) {
        view[fighter.Name + " health"] = std::to_string(fighter.Health);
        // It protects them for a moment longer than they glow.
        if (!fighter.IsProtected) view[fighter.Name + " is protected"] = "no";
        view[fighter.Name + " score"] =
            ScoreWord(fighter.Kills, fighter.Deaths, fighter.Assists, fighter.Points);
    }
    for (const auto& machine : state.Machines) {
        // Stands under the key where SeeMatch puts the Hp of the machine.
        view[machine.N + " machine"] = std::to_string(machine.H - machine.U);
        view[machine.N + " machine at"] = machine.P;
    }
    for (const auto& snare : state.Snares) view[snare.N + " snare at"] = snare.P;
    // Where a team holds a zone, they go on meanwhile.
    if (GoalOf(AppState::CurrentGameMode) == Goal::Kills)
        view["teams"] = Format("{0}/{1}", state.Score1, state.Score2);
    return view;
}

// One line for each entry, which ReadView cuts at the first '='. Keys must not hold that sign, and
// neither keys nor values a line break, or they do not come back as they were.
std::string ToText(const MatchView& view) {
    std::string text;
    for (const auto& [what, how] : view) text += Join(what, "=", how, "\n");
    return text;
}

MatchView ReadView(std::string_view text) {
    MatchView view;
    for (const auto line : Parts(text, '\n')) {
        // A value may hold '=' itself, as the first one parts the line. A line without any becomes
        // both key and value, because npos + 1 is 0.
        const auto sign = line.find('=');
        view[std::string(line.substr(0, sign))] = line.substr(sign + 1);
    }
    return view;
}

// Texts that differ can still be the same if they have as many parts between slashes, all of them
// numbers, and each pair at most 0.5 apart: 3/1/0/20 matches 3/1/0/20.4 but not 3/2/0/20. A part
// that is no number makes them differ, even if it is equal in both.
bool IsSame(std::string_view one, std::string_view other) {
    constexpr float little = 0.5f;
    const auto ones = Parts(one, '/'), others = Parts(other, '/');
    if (one == other || ones.size() != others.size()) return one == other;
    for (std::size_t i = 0; i < ones.size(); ++i) {
        float a = 0, b = 0;
        if (!ReadNumber(ones[i], a) || !ReadNumber(others[i], b) || std::abs(a - b) > little) return false;
    }
    return true;
}
