/*
 * Provides portraits of avatars from memory, from a file or, failing both, by posing the avatar
 * before a camera. A request takes a number, and GetInTurn lets it render only when no lower
 * number is still waiting and no match is near. Render lights, poses and takes the picture, then
 * saves it in full size and hands back a small copy. The object is active only while a portrait is
 * being taken.
 */
#include "game/player/take_avatar_controller.h"

#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/time/background.h"
#include "engine/time/delayed_call.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"

COMPONENT(TakeAvatarController, cameraRender, outfitCamera, renderTextureOriginWidth,
          renderTextureOriginHeight, resizeWidth, resizeHeight, playerAvatar)

namespace {

/// The sun of its map would shine on the portrait, and taking one would hold up the fight.
bool IsMatchNear() {
    return SceneState::IsChangingScene || SceneState::CurrentSceneType == SceneType::Gameplay;
}

void Save(const Picture& picture, const std::string& path) {
    try {
        ReplaceFile(path, picture.ToPng());
    } catch (const std::exception& error) {
        // A portrait that cannot be written is still shown; it only has to be taken again another
        // time.
        LogWarning(Join("a portrait is not kept: ", error.what()));
    }
}

}  // namespace

std::string TakeAvatarController::PathOf(Icon icon) {
    const auto [id, view] = icon;
    return Join(Preferences::Folder(), view == AvatarView::Face ? "/avatar_" : "/outfit_", std::to_string(id),
                ".png");
}

void TakeAvatarController::OnCreated() {
    // The first instance outlives its scene, so one that comes with a later scene removes itself.
    if (Instance) return object->Destroy();
    Instance = this;
    object->KeepAcrossScenes();
    object->SetActive(false);
    GameEventHub::Register(GameEvent::Change_Scene_Done, {this, &TakeAvatarController::OnChangeSceneDone});
    // In the next frame, since the driver takes no orders while the program is in the background.
    Window::lowMemory.Add({this, [this] { CallAfter(0, {this, &TakeAvatarController::OnChangeSceneDone}); }});
}

/// Those of a list are asked for from its top on, where the player looks first.
Task<Shared<Texture>> TakeAvatarController::GetAvatarTexture(Shared<AvatarData> avatarData, AvatarView view) {
    const int turn = ++lastTurn;
    // The number stays in the set until the portrait is there. That keeps later requests waiting,
    // and the set is never empty while GetInTurn looks at its first entry.
    turns.insert(turn);
    const auto getting = GetInTurn(turn, avatarData, view);
    const auto portrait = co_await getting;
    turns.erase(turn);
    co_return portrait;
}

Task<Shared<Texture>> TakeAvatarController::GetInTurn(int turn, Shared<AvatarData> avatarData,
                                                      AvatarView view) {
    const Icon wanted{avatarData->Id, view};
    // The set is sorted, so its first entry is the oldest request still open.
    const auto mustWait = [this, turn] { return *turns.begin() != turn || IsMatchNear(); };
    Picture icon;
    for (;;) {
        if (const auto known = iconCache.find(wanted); known != iconCache.end()) co_return known->second;
        const auto loading = LoadIcon(wanted);
        icon = co_await loading;
        // A portrait found on disk needs no turn. Only rendering has to wait, because all requests
        // share one avatar and its cameras.
        if (icon.width > 0 || !mustWait()) break;
        // Another request may take the same portrait meanwhile. After waking, the loop therefore
        // looks into memory and at the file again before it renders.
        co_await Until([this, wanted, mustWait] { return iconCache.contains(wanted) || !mustWait(); });
    }
    if (icon.width == 0) {
        const auto rendering = Render(avatarData, view);
        icon = co_await rendering;
    }
    if (icon.width == 0) co_return nullptr;
    // If another request has stored the same icon during the loading, its texture stays and both
    // callers share it.
    co_return iconCache.try_emplace(wanted, std::make_shared<Texture>(icon)).first->second;
}

Task<Picture> TakeAvatarController::Render(Shared<AvatarData> avatarData, AvatarView view) {
    object->SetActive(true);
    // The light goes before the avatar is prepared and returns on every path below, also when
    // there is no picture.
    sceneLight(false);
    const auto applying = playerAvatar->ApplyAvatar(avatarData);
    co_await applying;

    Picture picture;
    if (playerAvatar->CurrentAvatarData()) {
        playerAvatar->AnimationController()->PlayScreenshotPose(avatarData->Id);
        // Gives the pose time to take hold before the picture is taken.
        co_await Seconds(0.5);
        // A match may have come near during the wait. The picture then stays empty, and the caller
        // gets no portrait.
        if (!IsMatchNear()) picture = TakePicture(view == AvatarView::Face ? *cameraRender : *outfitCamera);
    }
    sceneLight(true);
    object->SetActive(false);
    if (picture.width == 0) co_return picture;

    const bool isKept = Window::IsOpen() && !Preferences::Folder().empty();  // without a window it is empty
    // Encoding and scaling are left to the background. The path and sizes are copied beforehand,
    // so the work there does not touch this component.
    const auto finishing = InBackground(*this, [picture, path = isKept ? PathOf({avatarData->Id, view}) : "",
                                                width = resizeWidth, height = resizeHeight] {
        if (!path.empty()) Save(picture, path);
        return picture.Scaled(width, height);
    });
    co_return co_await finishing;
}

/// The target is too large to be kept.
Picture TakeAvatarController::TakePicture(Camera& camera) const {
    // The large target exists only for this one picture and is let go once its pixels are read.
    camera.SetTarget(std::make_shared<RenderTarget>(renderTextureOriginWidth, renderTextureOriginHeight));
    camera.Render();
    const auto picture = camera.Target()->Read();
    camera.SetTarget(nullptr);
    return picture;
}

/// Nothing when there is no file or it is damaged.
Task<Picture> TakeAvatarController::LoadIcon(Icon icon) {
    return InBackground(*this, [path = PathOf(icon), width = resizeWidth, height = resizeHeight] {
        const auto file = ReadFile(path);
        try {
            return file.empty() ? Picture() : Picture::Decode(file).Scaled(width, height);
        } catch (const std::exception&) {
            return Picture();
        }
    });
}
