#include "game/player/take_avatar_controller.h"

#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/time/waits.h"
#include "game/core/game_event_hub.h"
#include "game/lobby/main_menu_ui.h"

COMPONENT(TakeAvatarController, cameraRender, renderTextureOriginWidth, renderTextureOriginHeight,
          resizeWidth, resizeHeight, playerAvatar)

namespace {

std::string PathOf(std::int64_t id) {
    return Join(Preferences::Folder(), "/avatar_", std::to_string(id), ".png");
}

void ShowLobbyLight(bool show) {
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetDirectionalLightVisible(show);
}

}  // namespace

void TakeAvatarController::OnCreated() {
    if (Instance) return object->Destroy();
    Instance = this;
    object->KeepAcrossScenes();
    cameraRender->SetTarget(
        std::make_shared<RenderTarget>(renderTextureOriginWidth, renderTextureOriginHeight));
    object->SetActive(false);
    GameEventHub::Register(GameEvent::Change_Scene_Done, {this, &TakeAvatarController::OnChangeSceneDone});
}

Task<Shared<Texture>> TakeAvatarController::GetAvatarTexture(Shared<AvatarData> avatarData) {
    const auto id = avatarData->Id;
    Picture picture;
    for (;;) {
        if (const auto known = iconCache.find(id); known != iconCache.end()) co_return known->second;
        picture = LoadIconFromFile(id);
        if (picture.width > 0 || !isRendering) break;
        co_await Until([this] { return !isRendering; });
    }
    if (picture.width == 0) {
        const auto rendering = Render(avatarData);
        picture = co_await rendering;
    }
    if (picture.width == 0) co_return nullptr;
    const Shared<Texture> icon = std::make_shared<Texture>(picture.Scaled(resizeWidth, resizeHeight));
    co_return iconCache.try_emplace(id, icon).first->second;
}

Task<Picture> TakeAvatarController::Render(Shared<AvatarData> avatarData) {
    isRendering = true;
    object->SetActive(true);
    ShowLobbyLight(false);
    const auto applying = playerAvatar->ApplyAvatar(avatarData);
    co_await applying;

    Picture picture;
    if (playerAvatar->CurrentAvatarData()) {
        playerAvatar->AnimationController()->PlayScreenshotPose(avatarData->Id);
        co_await Seconds(0.5);
        cameraRender->Render();
        picture = cameraRender->Target()->Read();
        if (Window::IsOpen()) SaveIconToFile(avatarData->Id, picture);  // else it is empty
    }
    isRendering = false;
    ShowLobbyLight(true);
    object->SetActive(false);
    co_return picture;
}

Picture TakeAvatarController::LoadIconFromFile(std::int64_t id) {
    const auto file = ReadFile(PathOf(id));
    try {
        return file.empty() ? Picture() : Picture::Decode(file);
    } catch (const std::exception&) {
        return {};  // damaged: it is taken anew
    }
}

void TakeAvatarController::SaveIconToFile(std::int64_t id, const Picture& picture) {
    if (Preferences::Folder().empty()) return;
    try {
        ReplaceFile(PathOf(id), picture.ToPng());
    } catch (const std::exception& error) {
        LogWarning(Join("a portrait is not kept: ", error.what()));
    }
}
