#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

/// Makes a new character: class, sex and name. Then it leads into the lobby.
class CreateCharacterPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;

    void Click_SelectClass(int index);
    void Click_SelectSex(int index);
    void Click_ChangeWeapon(int index);
    void Click_Skill(int index);
    void Click_RandomNewNickname();
    void Click_CreateCharacter();
    void Click_Back();

private:
    void OnCreated() override;
    void OnReconnected();

    void RefreshClassView();
    void ShowStats(const ClassData& chosen);
    void TryWeapon(int index);
    /// Whom a tap on the class brings; of the chosen one, who is there.
    int LookOf(int classIndex) const;
    Shared<AvatarData> ChosenAvatar() const;
    const ClassData& ChosenClass() const;
    std::string MakeRandomNickname() const;

    void OnCreateCharacterReply(int key, int resultCode);
    void SelectCharacter();
    void OnSelectCharacterReply(int key, int resultCode);
    void OnPlayerDataLoaded(int key, int resultCode);
    void EnterLobby();

    std::vector<std::string> firstNameMales, firstNameFemales, lastNames;
    Ref<Graphic> classTitleBg;
    std::vector<Color> classTitleColors;
    Ref<Image> classIcon;
    Ref<Text> classNameText, classDescriptionText;
    Ref<Text> skillTitleText, weaponTitleText;  // with the name of what was tapped last
    std::vector<Ref<Image>> classFaces;
    std::vector<Ref<Object>> classSelected;
    Ref<Slider> difficultySlider, damageSlider, defenseSlider, healthSlider;
    std::vector<Ref<Image>> skillIcons, weaponIcons;
    std::vector<Ref<Button>> selectSexButtons;
    Ref<InputField> nicknameInputField;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    std::vector<int> defaultAvatarDataIds;  // by class: male, female

    int selectedClassIndex = 0;
    int selectedSexIndex = 0;  // 0 male, 1 female
};
