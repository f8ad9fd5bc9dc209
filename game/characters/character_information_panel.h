#pragma once

#include "engine/canvas/shape.h"
#include "engine/time/tween.h"
#include "game/characters/character_information_sub_popup.h"
#include "game/characters/character_skill_element.h"
#include "game/characters/hero_face.h"
#include "game/core/save_load_data.h"
#include "game/core/string_key.h"
#include "game/data/inventory_records.h"
#include "game/inventory/gem_socket_item.h"
#include "game/inventory/hero_gear.h"
#include "game/inventory/item_information_sub_popup.h"
#include "game/inventory/skill_information_sub_popup.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

ENUM(CharacterInfoTab, Detail, Skill, Gem, Avatar, Pet)

/// The sheet of the hero who is played: what he wears, what he has learned, and the gems that make him
/// stronger.
class CharacterInformationPanel : public GamePopup {
public:
    /// The lowest level of his skills: the others may not go too far beyond it.
    static inline int MinSkillLevel = std::numeric_limits<int>::max();

    static void Open(CharacterInfoTab tab);

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any wish) override;
    void Close(bool animated) override;

    void Click_UpgradeSkill();
    void Click_ResetSkill();
    void Click_BuyGold();
    void Click_BuyGem();
    void Click_ChangeCharacter();
    void Click_GoToInventory();
    void Click_Background();

private:
    using Items = std::vector<Shared<ItemRecord>>;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    // ---- The pages
    void ShowHero();
    void ShowPage(CharacterInfoTab tab);
    void OnTabChanged(int tab);
    bool CanSelectTab(int tab);
    void OnCurrencyChanged();
    void OnReconnected();
    void ShowIndicators();
    void ClearIndicator(bool IndicatorData::*page);
    IndicatorData& Indicators() const;
    /// The server has refused, or nobody knows whether it has done it: the account is read anew.
    static void FailRequest(int key, int resultCode);

    // ---- What he wears
    void OnEquipSlotAction(SlotActionType action, const Ref<InventorySlotEquip>& slot);
    void DeselectEquipSlot();

    // ---- Skills
    void FillSkills();
    void ShowSkillPoints();
    void FindLowestSkill();
    void SelectSkill(const Ref<CharacterSkillElement>& element);
    void PlanSkill(const Ref<CharacterSkillElement>& element, int level);
    void ConfirmSkillUpgrade();
    /// Whoever goes on would lose the level that he has planned. False: there is none.
    bool AskForPlannedSkill();
    void CancelSkillUpgrade();
    void AskForSkillLevel(TextKey title, TextKey question, Callback<> onConfirm, Callback<> onCancel);
    void SendSkillUpgrade() { SendSkillLevel(skillPointCost); }
    int LevelAfterReset(const SkillRecord& skill) const;
    void SendSkillReset();
    void SendSkillLevel(int points);
    void OnSkillLevelReply(int key, int resultCode);
    bool CanLearn() const;

    // ---- Gems
    void FillSockets();
    void RefreshGemInventory();
    Ref<InventorySlotItem> GemSlotOf(const ItemRecord& gem) const;  // none when it lies nowhere
    void RefreshEquipmentStats();
    void OnGemSocketAction(SlotActionType action, const Ref<GemSocketItem>& socket);
    void TryEquipGem(const Ref<GemSocketItem>& socket);
    void ChooseGem(std::int64_t id);
    void OnGemSlotAction(SlotActionType action, const Ref<InventorySlotItem>& slot);
    void ShowGemCard(const Shared<ItemRecord>& gem);  // none: hides it
    void DeselectGemSlot();
    void DeselectGemSocket();
    void DeselectGems();
    void SendEquipGem();
    void SendRemoveGem();
    using GemChange = void (CharacterInformationPanel::*)(const Shared<ItemRecord>&, GemSocketItem&);
    void SendGem(const GemSocketRequest& request, const Shared<ItemRecord>& gem, GemChange onChanged);
    void OnGemEquipped(const Shared<ItemRecord>& gem, GemSocketItem& socket);
    void OnGemRemoved(const Shared<ItemRecord>& worn, GemSocketItem& socket);
    void FinishGemChange(const ItemRecord& gem);

    Ref<Object> environment;              // the stage
    std::vector<Ref<Object>> classBands;  // of it, by class
    Ref<Text> goldText, gemText;
    Ref<Text> totalSkillPointText;
    Ref<Text> panelTitleText;
    Ref<TabGroup> tabGroup;
    Ref<Object> indicatorSkill, indicatorGem;

    std::vector<Ref<Object>> tabDetails;
    Ref<PlayerAvatarController> playerAvatar;
    Ref<HeroGear> gear;
    Ref<CharacterInformationSubPopup> characterInformationSubPopup;
    Ref<ItemInformationSubPopup> itemInformationSubPopup;

    Ref<Object> tabSkill;
    Ref<Object> skillPointsSource, allSkillsLearned;  // one of them stands beside the points
    std::vector<Ref<CharacterSkillElement>> skillElements;
    Ref<SkillInformationSubPopup> skillInformationSubPopup;
    Ref<Object> upgradeSkillButton, resetSkillButton;

    Ref<Object> tabGem;
    Ref<HeroFace> heroFace;  // between the sockets
    std::vector<Ref<GemSocketItem>> gemSocketItems;
    Ref<ItemInformationSubPopup> gemInformationSubPopup;
    Ref<Object> gemBagTitle, gemsSource;  // the second one while there is nothing to choose
    Ref<Object> inventoryGemContent;
    Ref<InventorySlotItem> inventorySlotItemTemplate;
    Ref<Text> hpStatText, regenStatText, defStatText, vitStatText, armorStatText, pierceStatText;

    Shared<CharacterRecord> characterData;
    CharacterInfoTab currentTab = CharacterInfoTab::Detail;
    bool isOpenedFromInventory = false;
    Ref<InventorySlotEquip> selectedEquipSlot;

    int skillCount = 0;
    Ref<CharacterSkillElement> selectedSkillElement;
    int targetSkillLevel = 0;
    int skillPointCost = 0;  // below 0: they come back
    std::int64_t skillGoldCost = 0;

    std::vector<Ref<InventorySlotItem>> gemInventorySlots;
    Ref<GemSocketItem> selectedGemSocket;
    Ref<InventorySlotItem> selectedGemSlot;
};
