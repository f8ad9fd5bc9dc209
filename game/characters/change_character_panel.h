#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/draw/camera.h"
#include "engine/time/tween.h"
#include "game/characters/change_character_element.h"
#include "game/characters/character_information_sub_popup.h"
#include "game/ui/game_popup.h"

/// All heroes of the account on one stage. A tap on one brings him close, to be played or deleted; a free
/// place leads to the making of a new one.
class ChangeCharacterPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;
    void OnRevealed(Any) override { RefreshRows(true); }

    void Click_SelectCharacter();
    void Click_DeleteCharacter();
    void Click_Back();

    // For the plaques
    void FocusCharacter(int index);
    /// Without force only while all heroes are shown.
    void RefreshRows(bool force);
    void RequestDeletion(std::int64_t id);
    void OnCharacterKept(const Shared<CharacterRecord>& character);

private:
    void OnCreated() override;
    void OnReconnected();
    void LateUpdate() override;
    void FitScreen();

    // ---- One hero or all of them
    bool IsRosterShown() const { return characterItemsCanvasGroup->alpha > 0.5f; }
    void ShowRosterAtOnce();
    void ZoomOut();
    void FadeIn(const Ref<CanvasGroup>& group);
    void MoveCamera(Vec3 place);
    void PlaceCamera(Vec3 place);
    bool IsDeleting(const CharacterRecord& character) const;

    // ---- Playing another one
    void ConfirmSelection();
    Shared<CharacterRecord> NextToPlay() const;
    void SelectCharacter(const CharacterRecord& character);
    void OnSelectCharacterReply(int key, int resultCode);
    void OnPlayerDataLoaded(int key, int resultCode);
    void CloseRoster();

    // ---- Deleting one
    void ShowDeleteConfirmation();
    void DeleteSelectedCharacter();
    void SendNextDeletion();
    void OnDeleteCharacterReply(int key, int resultCode);
    void Forget(const CharacterRecord& character);

    Ref<Camera> m_camera;
    Vec3 cameraZoomOffset;  // from the hero that is looked at
    Ease cameraZoomEase = Ease::OutQuart;
    float cameraZoomTime = 0.3f;
    float canvasFadeDelay = 0.1f;
    float canvasFadeTime = 0.1f;
    Ref<Object> environments;                                          // the stage
    Ref<Object> background;                                            // goes along with the camera
    std::vector<Ref<PlayerAvatarController>> playerAvatarControllers;  // by place
    Ref<CanvasGroup> characterItemsCanvasGroup;
    std::vector<Ref<ChangeCharacterElement>> characterItems;  // by place
    Ref<CanvasGroup> selectCharacterCanvasGroup;
    Ref<CharacterInformationSubPopup> characterInformationSubPopup;
    Ref<Object> deleteButton;

    std::int64_t selectedId = 0;  // of the hero that is looked at; 0: all are shown
    int selectedIndex = -1;       // his place
    int characterCount = 0;       // when the plaques were filled
    Vec3 cameraHomePosition;
    float fieldOfView = 0;  // on a screen of 16:9
    Vec2 fittedScreen;
    bool isOutOfStep = false;        // the server may have switched to a hero whose data is not here
    std::int64_t deletedAtOnce = 0;  // without a countdown
    Tween fadeTween, cameraTween;
};
