#pragma once

#include "engine/object/object.h"
#include "engine/time/task.h"
#include "game/player/take_avatar_controller.h"

/// Makes the Image beside it the portrait of a look. It is not seen before that is taken.
class AvatarPicture : public Component {
public:
    /// None for a look that nobody knows.
    void Show(std::int64_t look);
    void Hide() { Show(0); }

private:
    Task<> Take(Shared<AvatarData> avatar);

    AvatarView view = AvatarView::Outfit;
    std::int64_t shown = -1;  // nobody has said yet; its Image is a white square
};
