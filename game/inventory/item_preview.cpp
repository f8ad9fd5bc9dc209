/*
 * Changes how a model looks: its enhance effects, skin, colours and size. OnCreated gives the
 * renderers their own copies of their materials, which ShowEnhanceEffect and SetColor then change
 * in place. ApplySkinColors and SetMaterial put other materials there instead, and what was set on
 * the earlier ones is not carried over, so level and colours have to be set after them. FitToSize
 * touches only the scale.
 */
#include "game/inventory/item_preview.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/data/game_data.h"
#include "game/data/item_records.h"
#include "game/data/remote_config_manager.h"
#include "game/weapons/weapon_skin.h"

COMPONENT(ItemPreview, subItemType, rotateTransform, itemRenderers, vfxEnhances, originCombinedSize,
          weaponSkin, moveTextureDirection, rotationTextureDirection)

namespace {

// Null for a missing renderer and for one without materials, so callers test the result before
// they use it.
Shared<Material> MaterialOf(const Ref<MeshRenderer>& renderer) {
    return renderer && !renderer->Materials().empty() ? renderer->Materials()[0] : nullptr;
}

}  // namespace

void ItemPreview::OnCreated() {
    for (const auto& effect : vfxEnhances) {
        if (effect) effect->SetActive(false);
    }
    for (const auto& renderer : itemRenderers) {  // what is changed here stays here
        if (const auto material = MaterialOf(renderer)) renderer->SetMaterial(Share(Material(*material)));
    }
    defaultMaterial = GetMaterial();
}

void ItemPreview::ShowEnhanceEffect(int enhanceLevel) {
    constexpr int levelsPerKind = 5, kinds = 4, glowingLevel = 15;
    // With fewer than two effects the material is left as it is, too.
    if (vfxEnhances.size() < 2) return;
    for (const auto& renderer : itemRenderers) {
        const auto material = MaterialOf(renderer);
        if (material && material->Has("_Level_15"))
            material->Set("_Level_15", enhanceLevel >= glowingLevel ? 1.f : 0.f);
    }
    // Levels 5 to 9 show kind 0, 10 to 14 kind 1, 15 to 19 kind 2 and 20 to 24 kind 3. Below 5 the
    // kind is -1, which matches no effect.
    const int shownKind = enhanceLevel < levelsPerKind ? -1 : enhanceLevel / levelsPerKind - 1;
    for (int number = 0; const auto& effect : vfxEnhances) {
        // The number goes up only for effects that exist, so empty entries do not count. The kinds
        // repeat every four: of eight effects, the first and the fifth belong to kind 0.
        if (effect) effect->SetActive(number++ % kinds == shownKind);
    }
}

// ---- Skins

void ItemPreview::ApplySkinColors(std::int64_t skinTextureId, const std::string& colors,
                                  const std::string& tiling, const std::string& offset,
                                  const std::string& rotation) {
    if (skinTextureId <= 0 || colors.empty() || tiling.empty() || offset.empty() || rotation.empty()) return;
    const auto pattern = FindPattern(skinTextureId);
    if (!weaponSkin || !pattern) return;
    // Keeps a copy to fall back on if OnCreated found no material, and does so before the skin
    // replaces it.
    if (!defaultMaterial && GetMaterial()) defaultMaterial = Share(Material(*GetMaterial()));
    try {
        const WeaponSkinRecord skin{.CO = colors, .TI = tiling, .OF = offset, .RO = rotation};
        // The paint is finished before any renderer is touched. If building it throws, the model
        // goes back to its default material.
        const auto paint = PaintSkin(*weaponSkin, skin, PatternPicture(pattern->material));
        for (const auto& renderer : itemRenderers) {
            // Each renderer gets its own copy, while SetMaterial gives the same one to all of
            // them.
            if (renderer) renderer->SetMaterial(Share(Material(*paint)));
        }
    } catch (const std::exception&) {
        SetMaterial(defaultMaterial);
    }
}

void ItemPreview::SetMaterial(const Shared<Material>& material) {
    for (const auto& renderer : itemRenderers) {
        if (renderer) renderer->SetMaterial(material);
    }
}

Shared<Material> ItemPreview::GetMaterial() const {
    return itemRenderers.empty() ? nullptr : MaterialOf(itemRenderers[0]);
}

void ItemPreview::SetColor(const std::string& property, Color color) {
    for (const auto& renderer : itemRenderers) {
        if (const auto material = MaterialOf(renderer)) material->Set(Property(property), color);
    }
}

// ---- Size

void ItemPreview::FitToSize(Vec2 sizeMax) {
    constexpr float smallest = 0.1f;
    // Both sides are divisors below, so a size of zero must not get through.
    const bool hasSize = originCombinedSize.x > 0 && originCombinedSize.y > 0;
    if (!rotateTransform || !hasSize || !RemoteConfigManager::Config) {
        FirebaseManager::LogError(
            "UpdateSize", Format("UpdateSize error: itemPreviewSizeMax: {0} - originCombinedSize: {1}",
                                 CommonUtils::ParseVector2ToString(sizeMax),
                                 CommonUtils::ParseVector3ToString(originCombinedSize)));
        return;
    }
    const auto& limits = RemoteConfigManager::Config->IPSMWR;
    const auto found = limits.find(subItemType);
    // A type without an entry may grow without limit.
    const float limit = found == limits.end() ? std::numeric_limits<float>::max() : found->second;
    // Room 300 for size 200 gives 1.5, or 1.2 if that is the limit. The result does not fall below
    // 0.1, so a very large model can still be bigger than its room.
    const auto fit = [&](float room, float size) {
        return room / size < smallest ? smallest : std::min(room / size, limit);
    };
    // One scale for all axes keeps the proportions, and the smaller one fits both ways: 1.5 across
    // and 0.5 upwards give 0.5.
    const float scale = std::min(fit(sizeMax.x, originCombinedSize.x), fit(sizeMax.y, originCombinedSize.y));
    rotateTransform->SetLocalScale(Vec3{1, 1, 1} * scale);
}
