/*
 * Holds the things to try from the lobby, as a table of texts. A text is a row of steps parted by
 * spaces, in the notation TakeStep and TapIfThere understand: a path is tapped, a bar parts
 * alternatives, a hash stands for a digit from 1 to 9, an equals sign precedes what is typed, and
 * a star is whatever can be pressed. The steps build on each other, so a later one finds its
 * control if the earlier ones have opened the right screen.
 */
#include "tools/wanderer/wanderer.h"

const std::vector<std::string>& Wanderer::LobbyDeeds() {
    // Neighbouring literals join into one text until a comma, so a piece that goes on in the next
    // line must end with a space, or two steps melt into one. A bar parts the last name of a path
    // and nothing before it: "Things/Cell#|Outfit" means Things/Cell1 to Things/Cell9, or
    // Things/Outfit. An entry that stands three times, as the first one does, has three times the
    // weight in an even draw.
    static const std::vector<std::string> deeds{
        "LobbyPanel/Battle",
        "LobbyPanel/Battle",
        "LobbyPanel/Battle",
        "LobbyPanel/Shop ShopPanel/Starter|Recommended|Daily|Boxes|Season ShopPanel/Buy "
        "ConfirmBuyItemPopup/Buy",
        "LobbyPanel/Shop Tabs/Daily ShopPanel/Buy * *",
        "LobbyPanel/Shop ShopPanel/Supplies|Gold|Gems ShopPanel/Buy ConfirmBuyItemPopup/Buy ReceiveGiftPanel "
        "*",
        "LobbyPanel/Bag Tabs/Weapons|Rings|Wings|Items|Outfits Things/Cell#|Outfit "
        "InventoryPanel/Equip|TakeOff|Swap|Suggest Tabs/Weapons|Items Things/Cell# "
        "InventoryPanel/Equip|TakeOff|Swap|Suggest",
        "LobbyPanel/Bag Tabs/Weapons|Rings|Gems|Items|Outfits Things/Repair|Share|Delete|Sort "
        "Things/Cell#|Outfit "
        "Things/Cell#|Outfit Things/Cell#|Outfit Mode/Repair|RepairAll|Share|Delete "
        "ConfirmSelectItemPopup/Confirm *",
        "LobbyPanel/Bag Tabs/Shared Things/Take Things/Cell# Mode/Take ConfirmSelectItemPopup/Confirm",
        "LobbyPanel/Bag Tabs/Weapons|Rings Things/Cell# Side/Details Tabs/Enhance Materials/Cell "
        "Materials/Cell "
        "Enhance/Steel|Iron|Stabilizer|Transfuser Bar/Enhance UpgradeItemResultPanel/Tap Materials/Cell "
        "Bar/Enhance",
        "LobbyPanel/Bag Tabs/Gems Things/Cell# Side/Details Tabs/Combine Materials/Cell Materials/Cell "
        "Materials/Cell "
        "Combine/Combine UpgradeItemResultPanel/Tap",
        "LobbyPanel/Bag Tabs/Gems Things/Cell# Side/Equip|Details Details/Equip "
        "Sockets/First|Second|Third|Fourth|Fifth ConfirmEquipGemPopup/Confirm",
        "LobbyPanel/Bag Tabs/Weapons Things/Cell# Side/Details Tabs/Skin Skins/New Patterns/Slot Skins/Save "
        "Skins/Use|Edit Skins/Save|TakeOff|Remove ConfirmPopup/Confirm",
        "LobbyPanel/Hero Tabs/Skill Dials/Plus Dials/Plus Dials/Plus|Minus Skills/Upgrade|Reset "
        "ConfirmUpgradeSkillPopup/Confirm",
        "LobbyPanel/Hero Tabs/Gem Bag/Gem# Sockets/First|Second|Third|Fourth|Fifth "
        "ConfirmEquipGemPopup/Confirm "
        "Sockets/First|Second|Third|Fourth|Fifth Sockets/Remove ConfirmEquipGemPopup/Confirm",
        "LobbyPanel/Swap ChangeCharacterPanel/Free|Body ChangeCharacterPanel/Select "
        "CreateCharacterPanel/Create",
        "LobbyPanel/Mail Mails/Mail MailboxPopup/Take|TakeAll|Delete * *",
        "LobbyPanel/Quests DailyQuestPopup/Take|Swap * DailyQuestPopup/Take|Swap *",
        "LobbyPanel/Daily DailyLoginPanel/Now * *",
        "LobbyPanel/Road VarnokRoadPanel/Take * *",
        "LobbyPanel/GiftCode GiftCodePopup/Code =FIRSTAID GiftCodePopup/Confirm",
        "LobbyPanel/GiftCode GiftCodePopup/Code =HELLOBOLT GiftCodePopup/Confirm",
        "LobbyPanel/Race RaceIsCommingPopup/Join ConfirmPopup/Confirm *",
        "LobbyPanel/Friends FriendPanel/Google Side/Add|Requests|Favorites * * *",
        "LobbyPanel/Chat Bottom/Input =hello Bottom/Send Tabs/World|Friends * *",
        "LobbyPanel/Mode SelectGameModePanel/Rooms SelectGameModePanel/Done RoomListPanel/Create "
        "SettingRoomPanel/Create * *",
        "LobbyPanel/Settings Tabs/Controls|Sensitivity|Sound * * *",
        "LobbyPanel/Settings Tabs/General Language/Change "
        "SelectLanguagePopup/English|Vietnamese|Thailand|Indonesia SelectLanguagePopup/Close",
        "LobbyPanel/Ranking Period/Next|Before Wheel/Score|Mvp|Kill Period/Next",
        "LobbyPanel/Mode SelectGameModePanel/Random|TeamFight|Zone|Flags SelectGameModePanel/Done",
        "* * * * * * * *",
    };
    // The list is built at the first call and lives as long as the program, so the reference stays
    // valid.
    return deeds;
}
