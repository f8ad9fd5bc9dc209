#pragma once

#include "engine/draw/mesh_renderer.h"
#include "game/data/protocol_enumerations.h"

/// Stands on the root of the models that item screens show. The first child of the root may be turned.
class ItemPreview : public Component {
public:
    /// Four kinds of effects take turns: one for each five levels from 5 to 24.
    void ShowEnhanceEffect(int enhanceLevel);
    /// Paints a player's skin, as WeaponSkinRecord describes it; the plain model when its colours cannot be
    /// read.
    void ApplySkinColors(std::int64_t skinTextureId, const std::string& colors, const std::string& tiling,
                         const std::string& offset, const std::string& rotation);
    /// All of the model shares it, and SetColor changes it.
    void SetMaterial(const Shared<Material>& material);
    /// The very one that is shown.
    Shared<Material> GetMaterial() const;
    void SetColor(const std::string& property, Color color);
    void FitToSize(Vec2 sizeMax);

    ::SubItemType subItemType = {};
    Ref<Object> rotateTransform;
    std::vector<Ref<MeshRenderer>> itemRenderers;
    std::vector<Ref<Object>> vfxEnhances;
    Vec3 originCombinedSize{1, 1, 1};  // of the whole model
    Shared<Material> weaponSkin;       // none: it wears no skins
    // How drags of the skin editor move and turn its texture
    Vec2 moveTextureDirection{1, 1};
    int rotationTextureDirection = 1;
    Shared<Material> defaultMaterial;  // without a skin

private:
    void OnCreated() override;
};
