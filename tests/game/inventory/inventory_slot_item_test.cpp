/*
 * Checks what an inventory cell shows for an item and how the item's model is scaled, lit and
 * painted. The first fixture builds a real cell from its prefab; a test changes an ItemRecord,
 * hands it over through Show() or SetItem(), and reads the scene back as short texts through
 * Marks() and Count(). Taps return through the callback given to Init() and pile up in taps.
 * InventoryPanel::Mode is static and outlives a test, so the fixture's destructor sets it back to
 * None.
 */
#include "game/inventory/inventory_slot_item.h"

#include "engine/object/scene_file.h"
#include "game/core/addressable_manager.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/item_preview.h"
#include "tests/game/lobby/lobby_test.h"

class InventorySlotItemTest : public LobbyTest {
protected:
    // Level 5 is what an item's LV is measured against: the tests use LV 6 for one that comes too
    // early.
    InventorySlotItemTest() {
        NetworkManager::PlayerData = Share(CharacterRecord(1));
        NetworkManager::PlayerData->CurrentCharacterLevel = 5;
        cell = Build<InventorySlotItem>("inventory/InventorySlotItem.prefab");
    }
    ~InventorySlotItemTest() override { InventoryPanel::Mode = InventoryActionMode::None; }

    template <class T>
    static Ref<T> Build(const std::string& address) {
        const auto holder = Object::Create("holder");
        BuildFromFile(address, *holder);
        return holder->GetBelow<T>();
    }
    // An item without any mark: a DUR of 50 is neither broken nor whole, so it can also be
    // repaired. No remaining time is set, so a test that only changes UT to 4 gets an item that
    // has already expired.
    static Shared<ItemRecord> Weapon(int grade = 2) {
        auto item = Share<ItemRecord>();
        item->SIID = item->ResourceAssetId = 3;
        item->MainItemType = MainItemType::Weapons;
        item->UT = 2;
        item->UN = 1;
        item->DUR = 50;
        item->G = grade;
        return item;
    }
    void Show(const Shared<ItemRecord>& item, ItemInformationMode mode = ItemInformationMode::Normal) {
        cell->Init(0, item, {cell, [this](SlotActionType action) { taps.push_back(action); }}, mode);
        RunFrames(4);
    }
    /// The marks that are seen, from the one that is drawn first.
    std::string Marks() const {
        std::string all;
        for (const auto* name : {"OtherClass", "TooEarly", "Worn", "New", "Broken", "Expired"}) {
            if (cell->object->Find(Join("Content/Marks/", name))->IsActive()) all += Join(name, " ");
        }
        return all;
    }
    std::string Count() const { return cell->object->Find("Content/Marks/Count")->Get<Text>()->text; }
    // The pop begins with the content smaller than its full size, so a scale below 1 means that
    // the animation is under way.
    bool IsPopping() const { return cell->object->Find("Content")->LocalScale().x < 1; }

    Ref<InventorySlotItem> cell;
    std::vector<SlotActionType> taps;
};

TEST_F(InventorySlotItemTest, OneMarkSaysWhyAnItemCannotBeUsed) {
    struct Case {
        const char* marks;
        void (*change)(ItemRecord&);
    };
    // Of the reasons that forbid use one wins: the class goes before the level, and the level
    // before the durability. The fourth item has all three, yet only OtherClass is seen. Worn and
    // New are no such reasons and stand beside the one that is.
    const Case cases[] = {
        {"", [](ItemRecord&) {}},
        {"Broken ", [](ItemRecord& item) { item.DUR = 0; }},
        {"TooEarly ", [](ItemRecord& item) { item.DUR = 0, item.LV = 6; }},
        {"OtherClass Worn ",
         [](ItemRecord& item) {
             item.DUR = 0, item.LV = 6, item.ClassType = ClassType::Gunner, item.ISE = true;
         }},
        {"New Expired ", [](ItemRecord& item) { item.UT = 4, item.ISN = true; }},
    };
    for (const auto& [marks, change] : cases) {
        const auto item = Weapon();
        change(*item);
        Show(item);
        EXPECT_EQ(Marks(), marks);
    }
}

TEST_F(InventorySlotItemTest, AnItemExpiresWhileItIsLookedAt) {
    const auto item = Weapon();
    item->UT = 4;
    item->ExpiredDayRemain = TimeSpan::FromSeconds(3);
    Show(item);
    EXPECT_EQ(Marks(), "");
    // The countdown has to go on after the cell was switched off and on again. Four frames of one
    // second then pass the three seconds that were left.
    cell->object->SetActive(false);
    RunFrames(2);
    cell->object->SetActive(true);
    RunFrames(4, 1);
    EXPECT_EQ(Marks(), "Expired ");
}

TEST_F(InventorySlotItemTest, AmountsDependOnWhereTheItemIsShown) {
    struct Case {
        int kind, unitType, units;
        const char *inInventory, *inPreview;
    };
    // A single piece has no number in the inventory, but the preview writes the 1 where UT is 3.
    // With UT 4 the preview reads the units as seconds, so 90 becomes 1m 30s.
    const Case cases[] = {{106, 3, 1, "", "1"},
                          {106, 3, 12, "12", "12"},
                          {3, 2, 1, "", ""},
                          {1000000, 2, 500, "500", "500"},
                          {5, 4, 90, "90", "<sprite=\"sprite_assets\" name=\"clock\"> 1m 30s"}};
    for (const auto& [kind, unitType, units, inInventory, inPreview] : cases) {
        const auto item = Weapon();
        item->SIID = kind;
        item->UT = unitType;
        item->UN = units;
        Show(item);
        EXPECT_EQ(Count(), inInventory) << kind;
        Show(item, ItemInformationMode::Preview_Item);
        EXPECT_EQ(Count(), inPreview) << kind;
    }
}

TEST_F(InventorySlotItemTest, OnlyNewsPopIn) {
    const auto item = Weapon();
    cell->Init(0, nullptr, {}, ItemInformationMode::Normal);
    cell->SetItem(item);
    EXPECT_TRUE(IsPopping()) << "it fills an empty cell";
    RunFrames(20);
    EXPECT_FALSE(IsPopping());
    cell->SetItem(item);
    EXPECT_FALSE(IsPopping()) << "it was there";
    // This is the same object as before, so comparing pointers would find no change; the cell has
    // to remember the amount it showed last.
    item->UN = 2;
    cell->SetItem(item);
    EXPECT_TRUE(IsPopping()) << "there are more";
    RunFrames(20);
    cell->SetItem(nullptr);
    EXPECT_FALSE(IsPopping());
    EXPECT_FALSE(cell->object->Find("Content")->IsActive());
}

TEST_F(InventorySlotItemTest, EachActionOfTheInventoryTakesOtherItems) {
    const auto available = [&](InventoryActionMode mode, const Shared<ItemRecord>& item) {
        InventoryPanel::Mode = mode;
        cell->SetItem(item);
        cell->UpdateAvailableToSelect();
        return cell->IsAvailableToSelect();
    };
    const auto first = Weapon(1), worn = Weapon(), whole = Weapon(), common = Weapon();
    worn->ISE = true;
    whole->DUR = 100;
    common->CS = true;
    EXPECT_TRUE(available(InventoryActionMode::Delete_Item, whole));
    EXPECT_FALSE(available(InventoryActionMode::Delete_Item, first)) << "every hero keeps a weapon";
    EXPECT_FALSE(available(InventoryActionMode::Delete_Item, worn));
    // Repairing asks for lost durability: worn has 50 and is taken although it is in use, whole
    // has 100 and is refused. Sharing asks for CS, and receiving accepts an empty cell.
    EXPECT_TRUE(available(InventoryActionMode::Repair_Item, worn));
    EXPECT_FALSE(available(InventoryActionMode::Repair_Item, whole));
    EXPECT_TRUE(available(InventoryActionMode::Share_Item, common));
    EXPECT_FALSE(available(InventoryActionMode::Share_Item, whole));
    EXPECT_TRUE(available(InventoryActionMode::Receive_Item, nullptr));
    EXPECT_FALSE(available(InventoryActionMode::Normal, common));
}

TEST_F(InventorySlotItemTest, ASecondTapTakesThePickBack) {
    Show(Weapon(), ItemInformationMode::Material_Enhance);
    // The callback just records, so the test selects and deselects the cell itself. A selected
    // cell reports Remove instead of Click, and one whose item has IsNotDifined set reports
    // nothing, so three taps leave two entries.
    cell->Click_Select();
    cell->Select();
    cell->Click_Select();
    cell->Deselect();
    cell->Item->IsNotDifined = true;
    cell->Click_Select();
    EXPECT_EQ(taps, (std::vector{SlotActionType::Click, SlotActionType::Remove}));
}

// ---- The model

class ItemPreviewTest : public InventorySlotItemTest {
protected:
    static Ref<ItemPreview> Preview(int id) { return Build<ItemPreview>(ItemLook(id)->PreviewReference); }
};

TEST_F(ItemPreviewTest, EveryModelCanBeShown) {
    for (const auto& [id, look] : GameData::ItemIconDatas) {
        if (!look->HavePreview) continue;
        const auto preview = Preview(id);
        ASSERT_TRUE(preview && preview->GetMaterial()) << look->Name;
        EXPECT_EQ(preview->object->Child(0), preview->rotateTransform) << look->Name;
        // The larger side must fit into 0.3, with 0.001 to spare for rounding. Together with the
        // smallest scale of 0.1 this also limits the model: a side above 3.01 would fail one of
        // the two checks.
        preview->FitToSize({0.3f, 0.3f});
        const float scale = preview->rotateTransform->LocalScale().x;
        EXPECT_LE(scale * std::max(preview->originCombinedSize.x, preview->originCombinedSize.y), 0.301f);
        EXPECT_GE(scale, 0.1f) << look->Name;
        preview->object->DestroyNow();
    }
}

TEST_F(ItemPreviewTest, EffectsFollowTheLevelAndEmptyPlacesDoNotCount) {
    const auto preview = Object::Create("gun")->Add<ItemPreview>();
    for (int i = 0; i < 6; ++i) preview->vfxEnhances.push_back(Object::Create("effect"));
    // The empty place at index 1 appears as a blank in the text and must not shift the choice:
    // level 14 lights the second and sixth effects, which now lie at 2 and 6.
    preview->vfxEnhances.insert(preview->vfxEnhances.begin() + 1, nullptr);
    const auto shown = [&](int level) {
        preview->ShowEnhanceEffect(level);
        std::string all;
        for (const auto& effect : preview->vfxEnhances) all += !effect ? ' ' : effect->IsActive() ? '1' : '0';
        return all;
    };
    EXPECT_EQ(shown(4), "0 00000");
    EXPECT_EQ(shown(5), "1 00010");
    EXPECT_EQ(shown(14), "0 10001");
    EXPECT_EQ(shown(24), "0 00100");
    EXPECT_EQ(shown(25), "0 00000");
}

TEST_F(ItemPreviewTest, ASkinThatCannotBeReadLeavesThePlainModel) {
    GameData::WeaponSkinDatas[7] =
        Share(WeaponSkinTextureData{.Id = 7, .material = "materials/weapon_skin.material"});
    const auto preview = Preview(3);
    const auto plain = preview->GetMaterial();
    // The rotation may come with or without quotes, but an empty one, or one colour instead of
    // three, gives up the whole skin. The last check follows a skin that was applied, so the plain
    // material has to be put back, not just left alone.
    const auto paint = [&](const char* colors, const char* rotation) {
        preview->ApplySkinColors(7, colors, "2/2", "0/0", rotation);
        return preview->GetMaterial();
    };
    const auto* colors = R"(["1/0/0/1","0/1/0/1","0/0/1/1"])";
    EXPECT_EQ(paint(colors, ""), plain);
    EXPECT_EQ(paint(colors, "\"30\"")->GetFloat("_Rotation"), 30);
    EXPECT_EQ(paint(colors, "45.5")->GetFloat("_Rotation"), 45.5f);
    EXPECT_EQ(preview->GetMaterial()->GetColor("_G_Color_Skin"), Color(0, 1, 0, 1));
    EXPECT_EQ(paint(R"(["1/0/0/1"])", "0"), plain);
}
