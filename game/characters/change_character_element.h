#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/player/player_avatar_controller.h"

class ChangeCharacterPanel;
struct UserSettingData;

/// The plaque in front of a hero of the roster, or of a free place. Who has played is deleted only after a
/// while, which the plaque counts down; until then the player may keep him.
class ChangeCharacterElement : public Component {
public:
    /// Characters whose deletion the server is asked for, one after the other: the first one waits for its
    /// reply.
    static inline std::vector<std::int64_t> pendingDeleteIds;
    /// Those that it has refused to delete, so that it is not asked at every look.
    static inline std::vector<std::int64_t> refusedDeleteIds;

    /// Without a character the place is free.
    void Setup(const Ref<ChangeCharacterPanel>& panel, int index, const Shared<CharacterRecord>& character,
               const Ref<PlayerAvatarController>& avatar);
    void Show(bool visible);
    /// Turns the hero to a point, as long as he can stand upright.
    void FaceCamera(Vec3 target);
    void StartDeleteCountdown();

    void Click_SelectCharacter();
    void Click_CancelDeleteCharacter();

    bool IsDeleting = false;
    Ref<RectTransform> rootRectTransform;

private:
    Shared<UserSettingData> Settings() const;
    void ShowCharacter();
    void ShowNormalLook();
    void ShowDeletingLook();
    /// In seconds; 0 or less: it is due.
    double SecondsToDeletion(const UserSettingData& settings) const;
    void CountDown(double seconds);
    Routine DeleteCountdown(double seconds);
    void SendDeleteRequest();
    void OnAvatarLoaded();

    Ref<Object> characterInfo;
    Ref<Image> classIcon;
    std::vector<Shared<Texture>> classIconSprites;  // by class
    std::vector<Color> classIconColors;             // as usual, while it is being deleted
    Ref<Shape> classBg;
    std::vector<Paint> classBgPaints;  // by class
    Ref<MeshRenderer> stand;
    std::vector<Shared<Material>> standMaterials;  // of a free place, then by class
    Ref<Object> characterInfoContent;
    Ref<Text> characterNicknameText, levelText;
    Ref<Object> deleteCharacterInfo;
    Ref<Text> deleteCountdownText;
    Ref<Object> addNewCharacter;
    Ref<Object> loadingPlayerIcon;

    Ref<ChangeCharacterPanel> panel;
    Ref<PlayerAvatarController> avatar;
    int index = 0;
    Shared<CharacterRecord> character;
    bool isVisible = true;
    Routine countdownRoutine;
};
