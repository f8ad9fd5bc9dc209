#include "game/weapons/environment_interaction.h"

#include "engine/physics/collider.h"
#include "game/data/remote_config_manager.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/weapons/effect_controller.h"

COMPONENT(EnvironmentInteraction)
COMPONENT(WaterInteract)

void EnvironmentInteraction::OnCreated() {
    const auto& all = RemoteConfigManager::Config->ED;
    const auto own = std::ranges::find(all, environmentType, &EnvironmentData::EnviromentType);
    if (own != all.end()) Data = *own;
}

void WaterInteract::OnCreated() {
    EnvironmentInteraction::OnCreated();
    const auto zone = object->Get<BoxCollider>();
    // The parts of a body are as high as they are, also when it lies limp; it is where it stands.
    zone->hears = MaskOf(MatchLayer::PlayerMove, MatchLayer::HealMachine, MatchLayer::Thrown);
    zone->entered.Add({this, &WaterInteract::OnEntered});
    zone->stayed.Add({this, &WaterInteract::OnStayed});
    zone->left.Add({this, &WaterInteract::OnLeft});
}

void WaterInteract::OnProjectileEnter(Vec3 point) {
    Tell(&EffectController::PlayBulletHitWater, point, nullptr);
}

// What stands up on the bottom, or falls fast, is met below the surface.
void WaterInteract::OnEntered(const Ref<Collider>& visitor) {
    const auto water = object->Get<BoxCollider>();
    entryPoint = visitor->object->Position();
    entryPoint.y = object->ToWorld(water->center + Vec3{0, water->size.y / 2, 0}).y;
    Tell(&EffectController::PlayJumpInWater, entryPoint);
}

// Who wades is not in the water yet.
void WaterInteract::OnStayed(const Ref<Collider>& visitor) {
    const auto receiver = visitor->object->Top()->Get<IEnvironmentReceiver>();
    if (!receiver) return;
    const float depth = entryPoint.y - visitor->object->Position().y;
    if (depth > 0 && depth >= Data.deepHeight) {
        receiver->OnEnterEnvironment(this);
    } else {
        receiver->OnExitEnvironment(this);
    }
}

// Who dies in it, and what bursts there, does not come out.
void WaterInteract::OnLeft(const Ref<Collider>& visitor) {
    if (visitor->IsEnabled() && visitor->object->IsActive())
        Tell(&EffectController::PlayJumpUpWater, visitor->object->Position());
    if (const auto receiver = visitor->object->Top()->Get<IEnvironmentReceiver>())
        receiver->OnExitEnvironment(this);
}
