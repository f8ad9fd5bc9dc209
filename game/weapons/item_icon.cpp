/*
 * Finds the picture for an item or a skill: a stored icon as a rule, and for a weapon that wears a
 * skin a portrait rendered from its model. ItemIcon decides between the two and keeps finished
 * portraits by key, while TakePortrait poses a clone of the prefab on a shared stage, lets LookAt
 * frame it and reads the camera's target back. A portrait needs the loaded prefab, so until then
 * the stored icon is given, and AwaitPaint starts that load.
 */
#include "game/weapons/item_icon.h"

#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/data/data2.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/weapon_kinds.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

constexpr int pixels = 256, layer = 7;

/// The whole model fills the picture.
void LookAt(const Object& model, Camera& eye) {
    // A model 2 units wide gets a half height of 1.04, which leaves 0.04 free on each side.
    constexpr float room = 0.52f;  // half, and a little more
    // The box starts inside out, so that the first vertex sets both corners.
    Vec3 least{1e9f, 1e9f, 1e9f}, most = -least;
    for (const auto& part : model.GetAllBelow<MeshRenderer>()) {
        if (!part->object->IsActive() || !part->mesh) continue;
        for (const auto& vertex : part->mesh->data.vertices) {
            const Vec3 place = part->object->ToWorld(vertex.position);
            least = {std::min(least.x, place.x), std::min(least.y, place.y), std::min(least.z, place.z)};
            most = {std::max(most.x, place.x), std::max(most.y, place.y), std::max(most.z, place.z)};
        }
    }
    // The picture is square, so the larger of width and height has to fit.
    eye.halfHeight = std::max(most.x - least.x, most.y - least.y) * room;
    eye.object->SetPosition((least + most) * 0.5f + Vec3{0, 0, 10});
}

Shared<Texture> TakePortrait(const Ref<Object>& prefab, const Shared<WeaponSkinRecord>& skin) {
    // Built at first need, then only switched on and off.
    static Ref<Object> stage;
    if (!stage) {
        BuildFromFile("weapon_skins/Portrait.prefab", World::Scene());
        stage = World::Scene().Find("Portrait");
    }
    stage->SetActive(true);
    const auto model = Clone(prefab, stage->Find("Place"));
    model->SetActive(true);
    const auto weapon = model->Get<CharacterWeaponInGameplay>();
    const auto [yaw, roll] = KindOf(weapon->subItemType).icon;
    model->SetLocalRotation(FromAngles({0, 0, roll}) * FromAngles({0, yaw, 0}));
    for (const auto& part : model->GetAllBelow<Renderer>()) part->layer = layer;
    weapon->ApplySkinColors(skin);
    const auto eye = stage->GetBelow<Camera>();
    // Only after the model has been turned, because LookAt measures the vertices where they stand
    // in the world.
    LookAt(*model, *eye);
    eye->SetTarget(std::make_shared<RenderTarget>(pixels, pixels));
    eye->Render();
    const auto portrait = std::make_shared<Texture>(eye->Target()->Read());
    eye->SetTarget(nullptr);
    // At once, so that a second portrait in the same frame does not find this model on the stage.
    model->DestroyNow();
    stage->SetActive(false);
    return portrait;
}

Shared<WeaponSkinRecord> WornSkin(const ItemRecord& item) {
    if (!item.WS) return nullptr;
    // The first skin with IE set counts. A missing list and a list without such a skin both give
    // null.
    const auto worn = std::ranges::find_if(*item.WS, [](const auto& skin) { return skin->IE; });
    return worn == item.WS->end() ? nullptr : *worn;
}

}  // namespace

void AwaitPaint(const ItemRecord& item, ItemIconData::PrefabCallback redraw) {
    const auto& look = ItemLook(item.ResourceAssetId);
    // Without a worn skin, or with the prefab already there, redraw is dropped and not called.
    if (WornSkin(item) && !look->IsLoadPrefabDone) look->LoadPrefab(false, std::move(redraw));
}

Shared<Texture> ItemIcon(const ItemRecord& item) {
    const auto& look = ItemLook(item.ResourceAssetId);
    const auto worn = WornSkin(item);
    const bool isPainted =
        worn && look->Prefab && Window::IsOpen() && look->Prefab->Get<CharacterWeaponInGameplay>();
    if (!isPainted) return Texture::Load(look->ItemIcon);

    constexpr std::size_t mostKept = 30;
    static std::map<std::string, Shared<Texture>> portraits;
    const auto& skin = *worn;
    const auto key = Join(look->PrefabReference, std::to_string(skin.SSTID), skin.CO, " ", skin.TI, " ",
                          skin.OF, " ", skin.RO);
    // This has to come before the reference below is taken, since clearing would destroy what it
    // refers to. The map can reach 31 entries; the next call then empties it.
    if (portraits.size() > mostKept) portraits.clear();
    auto& portrait = portraits[key];
    if (!portrait) portrait = TakePortrait(look->Prefab, worn);
    return portrait;
}

Shared<Texture> WeaponIcon(const CharacterRecord& player, int kind) {
    // The sign tells the two apart: -205 looks up skill 205, and an unknown skill gives null.
    if (kind <= 0) {
        const auto skill = GameData::SkillData.find(-kind);
        return skill == GameData::SkillData.end() ? nullptr : Texture::Load(skill->second->SkillIcon);
    }
    // The player's own weapon comes first, as it may wear a skin; otherwise the plain icon of the
    // kind serves.
    const auto weapon = std::ranges::find(player.WE, kind, [](const auto& item) { return item->SIID; });
    return weapon != player.WE.end() ? ItemIcon(**weapon) : Texture::Load(ItemLook(kind)->ItemIcon);
}
