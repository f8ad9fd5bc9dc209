/*
 * Hides the image, looks the avatar up and waits for its portrait, which appears only if the same
 * look is still wanted when it arrives.
 */
#include "game/player/avatar_picture.h"

#include "engine/canvas/image.h"
#include "game/data/game_data.h"

COMPONENT(AvatarPicture, view)

void AvatarPicture::Show(std::int64_t look) {
    // A look that is wanted but not visible, as after a failed portrait, is asked for again.
    if (std::exchange(shown, look) == look && object->IsSwitchedOn()) return;
    object->SetActive(false);
    const auto avatar = GameData::AvatarDatas.find(look);
    if (avatar != GameData::AvatarDatas.end() && avatar->second && TakeAvatarController::Instance)
        Take(avatar->second);
}

Task<> AvatarPicture::Take(Shared<AvatarData> avatar) {
    const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar, view);
    const auto portrait = co_await taking;
    if (!portrait || avatar->Id != shown) co_return;  // another one is wanted by now
    object->Get<Image>()->sprite = portrait;
    object->SetActive(true);
}
