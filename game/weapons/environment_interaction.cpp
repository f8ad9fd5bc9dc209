#include "game/weapons/environment_interaction.h"

#include "engine/physics/collider.h"
#include "game/data/remote_config_manager.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/weapons/effect_controller.h"

COMPONENT(EnvironmentInteraction)
COMPONENT(WaterInteract)

namespace {

/// The parts of a body are as high as they are; it is where it stands.
bool IsBodyPart(const Collider& visitor) {
    return static_cast<MatchLayer>(visitor.layer) == MatchLayer::PlayerBody;
}

}  // namespace

void EnvironmentInteraction::OnCreated() {
    const auto& all = RemoteConfigManager::Config->ED;
    const auto own = std::ranges::find(all, environmentType, &EnvironmentData::EnviromentType);
    if (own != all.end()) Data = *own;
}

void WaterInteract::OnCreated() {
    EnvironmentInteraction::OnCreated();
    const auto zone = object->Get<Collider>();
    zone->entered.Add({this, &WaterInteract::OnEntered});
    zone->stayed.Add({this, &WaterInteract::OnStayed});
    zone->left.Add({this, &WaterInteract::OnLeft});
}

void WaterInteract::OnProjectileEnter(Vec3 point) {
    Tell(&EffectController::PlayBulletHitWater, point, nullptr);
}

void WaterInteract::OnEntered(const Ref<Collider>& visitor) {
    if (IsBodyPart(*visitor)) return;
    entryPoint = visitor->object->Position();
    Tell(&EffectController::PlayJumpInWater, entryPoint);
}

// Who wades is not in the water yet.
void WaterInteract::OnStayed(const Ref<Collider>& visitor) {
    if (IsBodyPart(*visitor)) return;
    const auto receiver = visitor->object->Top()->Get<IEnvironmentReceiver>();
    if (!receiver) return;
    const float depth = entryPoint.y - visitor->object->Position().y;
    if (depth > 0 && depth >= Data.deepHeight) {
        receiver->OnEnterEnvironment(this);
    } else {
        receiver->OnExitEnvironment(this);
    }
}

void WaterInteract::OnLeft(const Ref<Collider>& visitor) {
    if (IsBodyPart(*visitor)) return;
    Tell(&EffectController::PlayJumpUpWater, visitor->object->Position());
    if (const auto receiver = visitor->object->Top()->Get<IEnvironmentReceiver>())
        receiver->OnExitEnvironment(this);
}
