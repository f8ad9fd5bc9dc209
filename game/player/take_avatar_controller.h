#pragma once

#include "engine/draw/camera.h"
#include "game/player/player_avatar_controller.h"

/// Takes portraits of avatars, one after the other, for the whole run of the program. Each is taken once and
/// kept as a file; memory holds small copies.
class TakeAvatarController : public Component {
public:
    static inline Ref<TakeAvatarController> Instance;

    /// None when the avatar cannot be shown.
    Task<Shared<Texture>> GetAvatarTexture(Shared<AvatarData> avatarData);

private:
    void OnCreated() override;
    void OnChangeSceneDone() { iconCache.clear(); }

    Task<Picture> Render(Shared<AvatarData> avatarData);
    Task<Picture> LoadIcon(std::int64_t id);

    Ref<Camera> cameraRender;
    int renderTextureOriginWidth = 910, renderTextureOriginHeight = 1180;
    int resizeWidth = 364, resizeHeight = 472;
    Ref<PlayerAvatarController> playerAvatar;

    std::map<std::int64_t, Shared<Texture>> iconCache;
    bool isRendering = false;
};
