#pragma once

#include <set>

#include "engine/draw/camera.h"
#include "game/player/player_avatar_controller.h"

/// The hero for lists of heroes, or what he wears for lists of outfits.
ENUM(AvatarView, Face, Outfit)

/// Takes portraits of avatars, one after the other, for the whole run of the program. Each is taken once and
/// kept as a file; memory holds small copies.
class TakeAvatarController : public Component {
public:
    static inline Ref<TakeAvatarController> Instance;
    /// The light of the scene has to go, and may come back: it would fall on the portrait.
    static inline Event<bool> sceneLight;

    /// None when the avatar cannot be shown.
    Task<Shared<Texture>> GetAvatarTexture(Shared<AvatarData> avatarData, AvatarView view = AvatarView::Face);

private:
    void OnCreated() override;
    void OnChangeSceneDone() { iconCache.clear(); }

    using Icon = std::pair<std::int64_t, AvatarView>;
    static std::string PathOf(Icon icon);
    Task<Shared<Texture>> GetInTurn(int turn, Shared<AvatarData> avatarData, AvatarView view);
    Task<Picture> Render(Shared<AvatarData> avatarData, AvatarView view);
    Picture TakePicture(Camera& camera) const;
    Task<Picture> LoadIcon(Icon icon);

    Ref<Camera> cameraRender, outfitCamera;
    int renderTextureOriginWidth = 910, renderTextureOriginHeight = 1180;
    int resizeWidth = 364, resizeHeight = 472;
    Ref<PlayerAvatarController> playerAvatar;

    std::map<Icon, Shared<Texture>> iconCache;
    std::set<int> turns;  // of those who wait for a portrait
    int lastTurn = 0;
};
