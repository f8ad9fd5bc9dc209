/*
 * Tries what a player does outside matches: bag, shop, mails, quests, rewards, rankings and races.
 * Requests go through the current session, which SignIn and TalkAs change, and Player and Hero
 * show the account and the hero behind it. Tests move the clock with Pass or through now, so that
 * daily limits and expiries can be reached at once, and use server.Change to set up states that
 * would take long to earn. Grants are checked by their replies, refusals mostly by ExpectRefused,
 * which also compares the account before and after. Some tests send no request and compare the
 * game tables with each other.
 */
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/inventory_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/data/supplies.h"
#include "server/bot_match.h"
#include "server/goods.h"
#include "server/quests.h"
#include "server/race.h"
#include "tests/server/test_player.h"

namespace {

// Money is handed out like an item, by kind and units, both through Own and as a gift in a mail.
constexpr int gold = 1000000, gems = 1000001;

class Lobby : public ServerTest {
protected:
    template <class Request>
    int CodeOf(int key, const Request& request) {
        return Ask(key, request).EC;
    }

    /// Each of these is refused and changes nothing.
    template <class... Requests>
    void ExpectRefused(int key, const Requests&... requests) {
        // The whole account is compared as text, so a change to any field that is written there
        // shows. The comparison comes after the last request and does not tell which one made the
        // change.
        const auto before = ToJson(Player(), JsonForm::Full);
        // Elements of a braced list are evaluated from left to right, so the requests run in the
        // order written and the index in the message counts from 0. At least one request is
        // needed, as an array cannot be empty.
        const int codes[] = {CodeOf(key, requests)...};
        for (std::size_t i = 0; i < std::size(codes); ++i)
            EXPECT_NE(codes[i], 0) << "request " << i << " of " << key;
        EXPECT_EQ(ToJson(Player(), JsonForm::Full), before);
    }
    void ReachLevel(int level) {
        server.Change(session, [&](Visit& visit) {
            // The table starts with level 1 at index 0: ReachLevel(5) takes the entry at index 4.
            visit.PlayedCharacter().Experience = GameData::ExpCharacterDatas.at(level - 1);
        });
    }
};

TEST_F(Lobby, OnlyWhatFitsIsWorn) {
    Own(2);   // a better submachine gun
    Own(11);  // for another class
    // ItemId turns a kind into the id of an item in the bag; requests name ids, not kinds.
    const auto first = ItemId(1), better = ItemId(2), second = ItemId(16), third = ItemId(43),
               kit = ItemId(106);
    Own(106, 7);
    // In turn: a thing for another class, the places 10, 0 and -1, two things in one place, an id
    // that does not exist, and four things at once.
    ExpectRefused(NetworkKey::Equipment, EquipmentRequest{{{ItemId(11), 1}}},
                  EquipmentRequest{{{better, 10}}}, EquipmentRequest{{{better, 0}}},
                  EquipmentRequest{{{better, -1}}}, EquipmentRequest{{{better, 1}, {second, 1}}},
                  EquipmentRequest{{{999, 1}}},
                  EquipmentRequest{{{first, 1}, {better, 2}, {second, 3}, {third, 4}}});

    const auto worn =
        Ask<EquipmentReply>(NetworkKey::Equipment, EquipmentRequest{{{better, 1}, {kit, 2}}}).WE;
    ASSERT_EQ(worn.size(), 2u);
    EXPECT_EQ(worn[0]->SIID, 2);
    // TU counts the units of the kind over both stacks: the 7 added above and 5 from the start.
    EXPECT_EQ(worn[1]->TU, 12);
    // The first request names a worn item, the second the starting weapon, which cannot be sold
    // even when it is not worn. An unknown id and an empty list are refused as well.
    ExpectRefused(NetworkKey::DeleteItems, DeleteItemsRequest{{better}}, DeleteItemsRequest{{first}},
                  DeleteItemsRequest{{999}}, DeleteItemsRequest{{}});
    // A thing without durability cannot be put on until it is repaired.
    server.Change(session, [&](Visit& visit) { visit.PlayedCharacter().FindItem(first)->Durability = 0; });
    ExpectRefused(NetworkKey::Equipment, EquipmentRequest{{{first, 1}}},
                  EquipmentRequest{{{kit, 1}, {Hero().Items.back().Id, 2}}});  // two stacks of one kind
}

TEST_F(Lobby, AnItemIsSoldOnce) {
    Own(2, 2);
    const auto id = ItemId(2), before = Hero().Gold;
    // Naming one id twice must not pay twice. With an unknown id beside a good one the whole
    // request fails, so nothing is sold in part.
    ExpectRefused(NetworkKey::DeleteItems, DeleteItemsRequest{{id, id}}, DeleteItemsRequest{{id, -1}});
    EXPECT_EQ(Ask<DeleteItemsReply>(NetworkKey::DeleteItems, DeleteItemsRequest{{id}}).G, before + 1000);
    ExpectRefused(NetworkKey::DeleteItems, DeleteItemsRequest{{id}});
}

TEST_F(Lobby, PurchasesNeedMoneyAndStock) {
    // Offer 111 exists but costs more than a new hero has; the other two numbers belong to no
    // offer.
    ExpectRefused(NetworkKey::Purchase, PurchaseRequest{111}, PurchaseRequest{-1}, PurchaseRequest{0});
    Own(gold, 9000);
    const auto before = Hero().Gold;
    const auto bought = Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{111});
    EXPECT_EQ(bought.G, before - 4000);
    ASSERT_EQ(bought.I.size(), 1u);
    EXPECT_EQ(bought.I[0]->SIID, 2);
    Own(gems, 200);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, PurchaseRequest{101}), 0);
    ExpectRefused(NetworkKey::Purchase, PurchaseRequest{101});  // one for each player

    const auto free = PurchaseRequest{302};
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, free), 0);
    ExpectRefused(NetworkKey::Purchase, free);
    // After 23 hours the free offer is still closed, and with the next hour, 24 in all, it opens
    // again.
    Pass(23 * 3600);
    ExpectRefused(NetworkKey::Purchase, free);
    Pass(3600);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, free), 0);
}

TEST_F(Lobby, EachHeroCanBuyHisOwnWings) {
    const PurchaseRequest wings{121};
    Own(gold, 8000);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, wings), 0);
    // Creating a hero also makes him the one who is played, so the gold below goes to Second1, and
    // the limit on the wings has to be counted for each hero instead of the account.
    Ask(NetworkKey::CreateCharacter,
        CreateCharacterRequest{.CID = 2, .N = "Second1", .AID = FirstLookOf(2, 0)});
    Own(gold, 8000);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, wings), 0);
    EXPECT_NE(ItemId(62), 0);
}

TEST_F(Lobby, MailsAreKeptFor30Days) {
    // The welcome mail is still there after 29 days and gone after one more. The clock is moved to
    // just these two days to fix the limit.
    Pass(29 * 86400);
    SignIn("Hero1");
    EXPECT_EQ(Ask<MailListReply>(NetworkKey::MailList).D.size(), 1u);
    Pass(86400);
    SignIn("Hero1");
    EXPECT_TRUE(Ask<MailListReply>(NetworkKey::MailList).D.empty());
}

TEST_F(Lobby, WhatDoesNotFitIntoTheInventoryComesByMail) {
    // The bag has 60 places and a new hero fills 5 of them, so 55 more leave no room.
    Own(2, 60 - 5);
    Own(gold, 4000);
    const auto bought = Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{111});
    EXPECT_EQ(bought.F, 1);
    EXPECT_TRUE(bought.I.empty());
    const auto mails = Ask<MailListReply>(NetworkKey::MailList).D;
    ASSERT_FALSE(mails.empty());
    const auto id = mails[0]->ID;
    EXPECT_EQ(Ask<ReadMailReply>(NetworkKey::ReadMail, ReadMailRequest{id}).IT, "2,1,2,2,2");
    // The mail keeps its gift while the bag is full; a refused pick-up must not use it up.
    ExpectRefused(NetworkKey::MailAttachments, MailRequest{id, 1}, MailRequest{-1, 1});

    Own(gems, 100);
    const auto before = Hero().Gold;
    // The pack contains gold, which needs no place. It still waits in the mail, so G shows the old
    // amount.
    EXPECT_EQ(Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{101}).G, before)
        << "its gold comes with the rest";

    EXPECT_EQ(CodeOf(NetworkKey::MailAttachments, MailRequest{0, 0}), 0) << "the welcome has room";
    // A second time there is nothing left that fits: the welcome is taken, and the things from the
    // shop still need a place.
    ExpectRefused(NetworkKey::MailAttachments, MailRequest{0, 0});

    // Selling one weapon frees exactly the one place that the bought weapon needs.
    EXPECT_EQ(CodeOf(NetworkKey::DeleteItems, DeleteItemsRequest{{ItemId(2)}}), 0);
    EXPECT_EQ(Ask<MailAttachmentsReply>(NetworkKey::MailAttachments, MailRequest{id, 1}).Items.size(), 1u);
    ExpectRefused(NetworkKey::MailAttachments, MailRequest{id, 1});
    EXPECT_EQ(CodeOf(NetworkKey::DeleteMail, MailRequest{id, 1}), 0);
}

TEST_F(Lobby, UnitsOfAKindShareAPlaceOnceTheWholeBagIsToldAndNoMatchRuns) {
    const auto count = [this] { return std::ranges::count(Hero().Items, 106, &Item::Kind); };
    // The client hears of its whole bag in two ways, by signing in and by asking for it. Stacks
    // may be joined there, since the client then replaces all that it knew.
    const std::function<void()> ways[] = {[this] { SignIn("Hero1"); },
                                          [this] { Ask<InventoryReply>(NetworkKey::Inventory); }};
    for (const auto& tell : ways) {
        // Own adds a new stack each time, so 2 and 3 units lie apart at first. After the bag is
        // told there is one stack with 5 units more than before.
        const int before = Hero().FindItem(ItemId(106))->Units;
        Own(106, 2);
        Own(106, 3);
        EXPECT_GT(count(), 1);
        tell();
        EXPECT_EQ(count(), 1);
        EXPECT_EQ(Hero().FindItem(ItemId(106))->Units, before + 5);
    }
    Own(106, 2);
    // While a match runs the stacks stay apart, however the bag is told: the joined one and the 2
    // new units make two.
    server.Change(session, [](Visit& visit) { StartBotMatch(visit, GameMode::TEAM_DEATH); });
    for (const auto& tell : ways) tell();
    EXPECT_EQ(count(), 2);
}

TEST_F(Lobby, NoTwoThingsShareAPlaceInTheBag) {
    Own(3, 1);
    Own(4, 1);
    Own(gold, 4000);
    // Selling leaves a gap among the places and the purchase brings a new thing, which is when two
    // things could get the same number.
    EXPECT_EQ(CodeOf(NetworkKey::DeleteItems, DeleteItemsRequest{{ItemId(3)}}), 0);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, PurchaseRequest{111}), 0);
    std::map<int, std::set<int>> places;  // by type
    std::map<int, std::size_t> counts;
    for (const auto& item : Ask<InventoryReply>(NetworkKey::Inventory).Items) {
        places[item->IT].insert(item->SEQ);
        ++counts[item->IT];
    }
    for (const auto& [type, taken] : places) {
        // A set drops repeated numbers, so it is smaller than the count if two things of a type
        // share a place.
        EXPECT_EQ(taken.size(), counts[type]);
        // Numbers from 1 without a gap end at their count: 1, 2, 3 ends at 3, while 1, 3 would end
        // at 3 with two taken.
        EXPECT_EQ(*taken.rbegin(), std::ssize(taken));
    }
}

TEST_F(Lobby, APackHoldsWhatItShowsAndACrateOneThing) {
    Own(gems, 1000);
    for (const std::int64_t set : {101, 401}) {
        const auto contents = Ask<BoxContentsReply>(NetworkKey::BoxContents, BoxContentsRequest{set});
        float chances = 0;
        for (const auto& content : contents.I) chances += content->R;
        // Each thing in pack 101 has a chance of 1, so the sum is the number of things. The
        // chances of crate 401 add up to 1, as one of its things is drawn.
        EXPECT_FLOAT_EQ(chances, set == 101 ? contents.I.size() : 1);
    }
    const auto before = Hero().Gold;
    const auto set = Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{101});
    // The pack is paid in gems, so the 2000 gold inside show up in full.
    EXPECT_EQ(set.G, before + 2000);
    EXPECT_EQ(set.I.size(), 3u);
    // L names one thing more than I, which holds just the three that went into the bag; the gold
    // was added to the purse.
    EXPECT_EQ(set.L.size(), 4u);
}

TEST_F(Lobby, TheFirstPackOfGemsIsDouble) {
    Own(gold, 30000);
    const auto before = Player().Gems;
    // The pack holds 55 gems. The first purchase gives 110, the second 55 more, which makes 165
    // over the starting amount.
    EXPECT_EQ(Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{802}).D, before + 110);
    EXPECT_EQ(Ask<PurchaseReply>(NetworkKey::Purchase, PurchaseRequest{802}).D, before + 165);
}

TEST_F(Lobby, ASubscriptionPaysForEachDayOnce) {
    Own(gold, 40000);
    const PurchaseRequest card{500};
    const auto before = Player().Gems;
    // The first day is paid at once into the purse, so no mail is owed on it.
    EXPECT_EQ(Ask<PurchaseReply>(NetworkKey::Purchase, card).D, before + 8);
    const auto owed = [&] {
        int units = 0;
        // The shop is asked first because the server has to be given a request before the mails
        // for past days are there to count.
        Ask<ShopListReply>(NetworkKey::ShopList);
        for (const auto& mail : Player().Mails) {
            for (const auto& gift : mail.Gifts) units += gift.Kind == gems ? gift.Units : 0;
        }
        return units;
    };
    EXPECT_EQ(owed(), 0);
    ExpectRefused(NetworkKey::Purchase, card);
    Pass(3 * 86400);
    // Three days at 8 gems make 24. Asking once more on the same day must add nothing.
    EXPECT_EQ(owed(), 24) << "also for the days on which the player did not come";
    EXPECT_EQ(owed(), 24);
    Pass(40 * 86400);
    // The card runs for 30 days: one paid on purchase, 3 in the first mail and 26 later. Mails are
    // kept for 30 days, so after 43 days the first one with its 24 gems is gone and 26 times 8
    // remain.
    EXPECT_EQ(owed(), 26 * 8) << "the first mail has grown too old";
    // The card has run out, so it is no longer refused as one already held.
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, card), 0);
}

TEST_F(Lobby, RecommendedOffersAreForOneDay) {
    Own(gems, 1000);
    const auto recommended = [&] {
        std::vector<std::int64_t> ids;
        for (const auto& offer : Ask<ShopListReply>(NetworkKey::ShopList).Items) {
            // Only offers with SS 2 belong to the daily choice; the others in the list stay out of
            // the comparison.
            if (offer->SS == 2) ids.push_back(offer->ID);
        }
        return ids;
    };
    const auto today = recommended();
    ASSERT_EQ(today.size(), 8u);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, PurchaseRequest{today[0]}), 0);
    ExpectRefused(NetworkKey::Purchase, PurchaseRequest{today[0]});
    Pass(86400);
    const auto tomorrow = recommended();
    EXPECT_NE(tomorrow, today);
    // An offer of yesterday that was not bought is closed as well: its number is still known, but
    // its day is over.
    ExpectRefused(NetworkKey::Purchase, PurchaseRequest{today[1]});
    Pass(86400);
    // After two days the first choice is back, so the lists take turns. The purchase made then no
    // longer counts against the limit.
    EXPECT_EQ(recommended(), today);
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, PurchaseRequest{today[0]}), 0);
}

TEST_F(Lobby, EachGiftIsHadOnce) {
    const GiftCodeRequest code{"HELLOBOLT"};
    EXPECT_EQ(CodeOf(NetworkKey::GiftCode, code), 0);
    // A code works once for an account. Text that looks like SQL and an empty code are just
    // unknown codes.
    ExpectRefused(NetworkKey::GiftCode, code, GiftCodeRequest{"' OR 1=1 --"}, GiftCodeRequest{""});

    // On the first day just reward 1 is open: 2 is still to come, 99 lies outside the calendar,
    // and 0 and -1 are no days.
    ExpectRefused(NetworkKey::DailyLoginReward, DailyLoginRewardRequest{0}, DailyLoginRewardRequest{-1},
                  DailyLoginRewardRequest{2}, DailyLoginRewardRequest{99});
    EXPECT_EQ(CodeOf(NetworkKey::DailyLoginReward, DailyLoginRewardRequest{1}), 0);
    ExpectRefused(NetworkKey::DailyLoginReward, DailyLoginRewardRequest{1});
    Pass(24 * 3600);
    const auto calendar = Ask<DailyLoginReply>(NetworkKey::DailyLogin);
    // DN is the day that can be claimed now, and DR lists those already taken.
    EXPECT_EQ(calendar.DN, 2);
    EXPECT_EQ(calendar.DR, std::vector<int>{1});
    EXPECT_EQ(DateTime::Parse(calendar.TD), server.Now().Date());
    EXPECT_EQ(CodeOf(NetworkKey::DailyLoginReward, DailyLoginRewardRequest{2}), 0);

    ExpectRefused(NetworkKey::StarReward, StarRewardRequest{20}, StarRewardRequest{0}, StarRewardRequest{-5});
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().Stars = 50; });
    EXPECT_EQ(CodeOf(NetworkKey::StarReward, StarRewardRequest{20}), 0);
    // With 50 stars the reward at 20 has been taken and the one at 75 is out of reach.
    ExpectRefused(NetworkKey::StarReward, StarRewardRequest{20}, StarRewardRequest{75});
}

TEST_F(Lobby, EveryRewardOfTheStarRoadsCanBeTaken) {
    for (const std::uint8_t classId : {1, 2, 3}) {
        SignIn("Walker" + std::to_string(classId), classId);
        server.Change(session, [](Visit& visit) {
            visit.PlayedCharacter().Stars = 100'000;
            // Odd kinds of looks are for men and even ones for women, so adding one changes 100001
            // to 100002. Looks won on the road have to follow the hero, which the last loop
            // checks.
            ++visit.PlayedCharacter().Avatars[0].Kind;  // a woman
        });
        const auto& road = GameData::VarnokRoadRewardDatas.at(classId);
        for (const auto& tier : road)
            EXPECT_EQ(CodeOf(NetworkKey::StarReward, StarRewardRequest{tier->VarnokStar}), 0)
                << tier->VarnokStar;
        // Stars are a threshold and no price: taking the rewards leaves their number as it was.
        EXPECT_EQ(Ask<StarPointsReply>(NetworkKey::StarPoints).P, 100'000);
        EXPECT_EQ(Hero().ClaimedStars.size(), road.size());
        // The look he began with and two from the road.
        EXPECT_EQ(Hero().Avatars.size(), 3u);
        for (const auto& outfit : Hero().Avatars)
            EXPECT_EQ(outfit.Kind % 2, 0) << outfit.Kind << " is for men";
    }
}

TEST_F(Lobby, SomeCodesAreForTheFirstPlayerOnly) {
    const GiftCodeRequest code{"EARLYBIRD"};
    // Keeps the session of Hero1, because SignIn puts another in its place. Setting it back makes
    // Hero1 speak again.
    const auto first = session;
    SignIn("Hero2");
    EXPECT_EQ(CodeOf(NetworkKey::GiftCode, code), 0);
    session = first;
    constexpr int usedByOther = 34;
    // Hero1 has not used the code himself, so he gets the answer that someone else was first.
    EXPECT_EQ(CodeOf(NetworkKey::GiftCode, code), usedByOther);
}

TEST_F(Lobby, ACodeWorksWithAFullInventoryToo) {
    // Each call takes a place of its own, as units are not joined here, so the bag is full.
    for (int i = 0; i < 60; ++i) Own(106);
    // Typed in mixed case and with a space at the end, the code still has to be recognised.
    const auto reply = Ask<GiftCodeReply>(NetworkKey::GiftCode, GiftCodeRequest{"Firstaid "});
    // This EC is not 0 although the code has worked: it tells the client to look into the mail.
    EXPECT_EQ(reply.EC, static_cast<int>(Reason::GoodsInMail));
    EXPECT_TRUE(reply.Items.empty());
    // The newest mail comes first in the list.
    const auto mail = Ask<MailListReply>(NetworkKey::MailList).D[0];
    EXPECT_EQ(Ask<ReadMailReply>(NetworkKey::ReadMail, ReadMailRequest{mail->ID}).IT, "106,5,3,106,3");
}

TEST_F(Lobby, CratesAreOpenWhereverTheyComeFrom) {
    const auto given = Ask<GiftCodeReply>(NetworkKey::GiftCode, GiftCodeRequest{"HELLOBOLT"});
    // Crates are the keys of boxes. A gift that contains one is opened on the way, so neither the
    // reply nor the bag may hold such a kind.
    for (const auto& item : given.Items) EXPECT_FALSE(Tables().boxes.contains(item->SIID));
    for (const auto& item : Hero().Items) EXPECT_FALSE(Tables().boxes.contains(item.Kind));
}

TEST_F(Lobby, MailsThatThePlayerHasNotSeenAreNotDeleted) {
    ASSERT_EQ(Ask<MailListReply>(NetworkKey::MailList).D.size(), 1u);
    // This mail arrives after the list was told, so the client does not know of it yet.
    server.Change(session, [](Visit& visit) {
        SendMail(visit, "Mail_title_4", "Mail_content_4", {{gold, 5}});
    });
    // A request without an id deletes what was listed. The welcome goes and the new mail stays;
    // once it has been listed too, the same request removes it.
    EXPECT_EQ(CodeOf(NetworkKey::DeleteMail, MailRequest{}), 0);
    EXPECT_EQ(Ask<MailListReply>(NetworkKey::MailList).D.size(), 1u);
    EXPECT_EQ(CodeOf(NetworkKey::DeleteMail, MailRequest{}), 0);
    EXPECT_TRUE(Ask<MailListReply>(NetworkKey::MailList).D.empty());
}

TEST_F(Lobby, GuessingCodesIsStopped) {
    // Ten wrong codes close the way even for a right one, which works again after an hour.
    for (int i = 0; i < 10; ++i) Ask(NetworkKey::GiftCode, GiftCodeRequest{"GUESS" + std::to_string(i)});
    const GiftCodeRequest code{"HELLOBOLT"};
    EXPECT_NE(CodeOf(NetworkKey::GiftCode, code), 0);
    Pass(3600);
    EXPECT_EQ(CodeOf(NetworkKey::GiftCode, code), 0);
}

TEST_F(Lobby, AQuestPaysEachMilestoneOnce) {
    auto quests = Ask<DailyQuestsReply>(NetworkKey::DailyQuests).ITQ;
    ASSERT_EQ(quests.size(), 6u);
    const auto id = quests[0]->SQID;
    const int target = Tables().quests.at(static_cast<int>(quests[0]->SQDID))->Target;
    // Sets the progress directly instead of playing matches. The id has to be among the quests of
    // the account, as the result of the search is used unchecked.
    const auto makeProgress = [&](int progress) {
        server.Change(session, [&](Visit& visit) {
            std::ranges::find(visit.account.Quests, id, &Quest::Id)->Progress = progress;
        });
    };
    // Without progress there is nothing to collect, neither from an open quest nor from the last
    // one in the list.
    ExpectRefused(NetworkKey::QuestReward, QuestRequest{id}, QuestRequest{-1}, QuestRequest{quests[5]->SQID});
    makeProgress(target);
    // A finished quest that is still unpaid cannot be swapped, which would throw its reward away.
    ExpectRefused(NetworkKey::NewQuest, QuestRequest{id});
    const auto before = Hero().Gold;
    EXPECT_GT(Ask<QuestRewardReply>(NetworkKey::QuestReward, QuestRequest{id}).G, before);
    ExpectRefused(NetworkKey::QuestReward, QuestRequest{id});

    const auto other = quests[1]->SQID;
    quests = Ask<NewQuestReply>(NetworkKey::NewQuest, QuestRequest{other}).ITQ;
    EXPECT_EQ(quests.size(), 6u);
    // The bonus quest was last at index 5. Taking out the quest at index 1 moves it to 4, and the
    // replacement is added behind it at 5.
    EXPECT_EQ(quests[4]->L, 0);  // replacements come after the bonus quest
    EXPECT_NE(quests[5]->SQID, other);
    // The old quest is gone, and its replacement cannot be swapped in turn.
    ExpectRefused(NetworkKey::NewQuest, QuestRequest{other}, QuestRequest{quests[5]->SQID});
}

TEST_F(Lobby, AQuestThatIsDoneAtOneGoShowsOnePrize) {
    constexpr int topThree = 37;
    server.Change(session, [](Visit& visit) {
        // A single success completes this kind, so progress 1 means done.
        visit.account.Quests[1].Kind = topThree;
        visit.account.Quests[1].Progress = 1;
    });
    // The account and the reply order the quests differently: index 1 in the account is index 0
    // here.
    const auto quest = Ask<DailyQuestsReply>(NetworkKey::DailyQuests).ITQ[0];
    ASSERT_EQ(quest->IT.size(), 1u);
    const auto before = Hero().Gold;
    Ask<QuestRewardReply>(NetworkKey::QuestReward, QuestRequest{quest->SQID});
    EXPECT_EQ(Hero().Gold - before, quest->IT[0]->Unit);
    EXPECT_EQ(quest->IT[0]->Unit, Tables().quests.at(topThree)->Gold);
}

TEST_F(Lobby, WhatQuestsHaveEarnedIsNotLostAtMidnight) {
    constexpr int topThree = 37;
    server.Change(session, [](Visit& visit) {
        visit.account.Quests[1].Kind = topThree;
        visit.account.Quests[1].Progress = 1;
        // A stored quest may name a kind that the table no longer has. The change of day must get
        // past it and still pay the finished one.
        visit.account.Quests[2].Kind = 9999;  // it has left the table
    });
    const auto mails = Player().Mails.size();
    // The first new day sends one mail with what was earned. The second sends none, so the count
    // is one above the start both times.
    for (int day = 0; day < 2; ++day) {
        Pass(86400);
        EXPECT_EQ(Ask<DailyQuestsReply>(NetworkKey::DailyQuests).ITQ.size(), 6u);
        ASSERT_EQ(Player().Mails.size(), mails + 1);
    }
    const auto& gifts = Player().Mails.back().Gifts;
    ASSERT_EQ(gifts.size(), 1u);
    EXPECT_EQ(gifts[0].Units, Tables().quests.at(topThree)->Gold);
}

TEST_F(Lobby, QuestsAreForTheHeroWhoIsPlayed) {
    server.Change(session, [](Visit& visit) {
        auto other = visit.PlayedCharacter();
        other.Name = "Other";
        // Turns class 1 into 2, 2 into 3 and 3 into 1, so the second hero always has another class
        // than the first.
        other.Class = other.Class % 3 + 1;
        visit.account.Characters.push_back(other);
        // A single draw could miss a wrong quest by luck; thirty make it likely that one for the
        // other hero would turn up.
        for (int day = 0; day < 30; ++day) {
            DrawQuests(visit.account);
            for (const auto& quest : visit.account.Quests) {
                const auto user = Tables().quests.at(quest.Kind)->For;
                EXPECT_TRUE(user == ClassType::All || static_cast<int>(user) == visit.PlayedCharacter().Class)
                    << quest.Kind;
            }
        }
    });
}

TEST_F(Lobby, PacksOfSuppliesHoldAllThatEnhancingCallsFor) {
    std::set<int> supplies, forGold;
    for (const auto& offer : Tables().shop) {
        if (offer->SS != static_cast<int>(ShopTab::Supplies)) continue;
        // Each offer under this tab has to be a box; for any other thing the lookup throws and the
        // test fails.
        for (const auto& content : Tables().boxes.at(offer->SID)) {
            supplies.insert(content->SID);
            if (offer->CU == OfferRecord::paidInGold) forGold.insert(content->SID);
        }
    }
    // The stabilizer has to be in a pack that costs gold. For the other supplies any pack will do.
    EXPECT_TRUE(forGold.contains(stabilizerKind)) << "who lacks one is led here, often without gems";
    for (const int kind : {weaponSupplyKind, ringSupplyKind, stabilizerKind, transfuserKind})
        EXPECT_TRUE(supplies.contains(kind)) << ItemOf(kind).ItemName;
}

TEST_F(Lobby, WhateverExistsCanBeHad) {
    // Gathers the kinds that can be bought, found in boxes, won as cards, earned on the star roads
    // or owned from the start, and then looks for each item and weapon skin among them.
    std::set<std::int64_t> things;
    for (const auto& offer : Tables().shop) things.insert(offer->SID);
    for (const auto& [box, contents] : Tables().boxes) {
        for (const auto& content : contents) things.insert(content->SID);
    }
    for (const auto* cards : {&GameData::CardRewardWinDatas, &GameData::CardRewardLoseDatas}) {
        for (const auto& card : *cards) things.insert(card->Siid);
    }
    for (const auto& [user, road] : GameData::VarnokRoadRewardDatas) {
        for (const auto& reward : road) things.insert(reward->Siid);
    }
    for (const auto& [type, stats] : Tables().classes)
        things.insert(stats->StartItems.begin(), stats->StartItems.end());
    for (const auto& [id, item] : Tables().items) {
        // A gem can also be made from the one before it, as 232 is made from 231. Each gem found
        // this way is added at once and so vouches for the next, which works only if the items are
        // visited in rising order of id.
        const bool isCombined = item->IT == static_cast<int>(MainItemType::Gems) &&
                                item->G < std::ssize(Settings().GCC) && things.contains(id - 1);
        if (isCombined) things.insert(id);
        EXPECT_TRUE(things.contains(id)) << item->ItemName;
    }
    for (const auto& [id, skin] : GameData::WeaponSkinDatas) EXPECT_TRUE(things.contains(id)) << id;
}

TEST_F(Lobby, AWonCardLooksLikeTheSameOneAmongTheOthers) {
    // The lookup knows a card by Siid alone. Where several cards share a Siid and differ in
    // amount, it may return another one, so their grades have to agree.
    for (const auto& card : GameData::CardRewardWinDatas)
        EXPECT_EQ(card->Grade, GameData::FindCardRewardWin(card->Siid)->Grade) << card->Amount;
    for (const auto& card : GameData::CardRewardLoseDatas)
        EXPECT_EQ(card->Grade, GameData::FindCardRewardLose(card->Siid)->Grade) << card->Amount;
}

TEST_F(Lobby, SkillsCostPointsAndStayTogether) {
    const int skill = Hero().Skills[0].SID;
    // Levels -1, 0 and the present level 1 are no step up, skill 99 does not exist, and level 2
    // fails for want of gold.
    ExpectRefused(NetworkKey::SkillLevel, SkillRecord{skill, -1}, SkillRecord{skill, 0},
                  SkillRecord{skill, 1}, SkillRecord{99, 2}, SkillRecord{skill, 2});  // which costs 1200 gold
    Own(gold, 100'000);
    EXPECT_EQ(CodeOf(NetworkKey::SkillLevel, SkillRecord{skill, 2}), 0);
    // He began with 1000 gold: 1000 and 100,000 less the 1200 for level 2 leave 99,800.
    EXPECT_EQ(Hero().Gold, 99'800);
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().SkillPoints = 7; });
    ExpectRefused(NetworkKey::SkillLevel, SkillRecord{skill, 3});  // for more points than there are
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().SkillPoints = 500; });
    // The skill is at level 2, so 4 and 6 would skip a level. Points and gold are there, and level
    // 3 is granted next.
    ExpectRefused(NetworkKey::SkillLevel, SkillRecord{skill, 4}, SkillRecord{skill, 6});
    EXPECT_EQ(CodeOf(NetworkKey::SkillLevel, SkillRecord{skill, 3}), 0);
    const int other = Hero().Skills[1].SID;
    server.Change(session, [](Visit& visit) {
        for (auto& each : visit.PlayedCharacter().Skills) each.LV = 4;
    });
    ExpectRefused(NetworkKey::SkillLevel, SkillRecord{other, 1});  // too far below the others
    // With the others at 4, a skill may go down to 2 but not to 1: two levels apart is the limit.
    EXPECT_EQ(CodeOf(NetworkKey::SkillLevel, SkillRecord{other, 2}), 0);
}

TEST_F(Lobby, WhoHasPlayedIsDeletedOnlyAfterAWhile) {
    const auto name = Hero().Name;
    const auto id = Hero().Id;
    // A hero who is still at the first level can be deleted at once, so he has to rise for the
    // waiting time to apply.
    ReachLevel(2);
    const auto save = [&](const std::string& start) {
        // Builds the settings as JSON text with the given start between the quotes. An empty start
        // means that the deletion has been called off.
        server.accounts.SaveSetting(id, Join(R"({"TimeStartDeleteCharacter":")", start, R"("})"), now);
    };
    ExpectRefused(NetworkKey::DeleteCharacter, DeleteCharacterRequest{name});
    save("2001-01-01 00:00:00");  // the client does not decide since when
    ExpectRefused(NetworkKey::DeleteCharacter, DeleteCharacterRequest{name});
    // One minute short of the waiting time, counted from when the server received the setting and
    // not from the early time that the client wrote.
    Pass(Settings().CDC - 60);
    ExpectRefused(NetworkKey::DeleteCharacter, DeleteCharacterRequest{name});
    save("");
    Pass(3600);
    ExpectRefused(NetworkKey::DeleteCharacter, DeleteCharacterRequest{name});  // the player has kept him
    save("2001-01-01 00:00:00");
    Pass(3600);
    // Saving the same start again must not begin the wait anew: 3600 seconds before this and CDC
    // less 3600 after it make exactly the full time.
    save("2001-01-01 00:00:00");  // with other settings that have changed
    Pass(Settings().CDC - 3600);
    EXPECT_EQ(CodeOf(NetworkKey::DeleteCharacter, DeleteCharacterRequest{name}), 0);
}

TEST_F(Lobby, EnhancingEatsTheMaterial) {
    ReachLevel(5);
    Own(gold, 10'000);
    Own(2, 2);
    // The two weapons were added last, so they are the last two in the bag: one to improve and one
    // to use up.
    const auto item = Hero().Items.end()[-2].Id, material = Hero().Items.back().Id;
    ExpectRefused(NetworkKey::EnhanceWeapon, EnhanceRequest{item, material});  // without supplies
    Own(109, 2);
    // A weapon cannot be fed to itself, and neither the starting weapon nor an unknown id will do
    // as material. FL 1 is refused here as well.
    ExpectRefused(NetworkKey::EnhanceWeapon, EnhanceRequest{item, item}, EnhanceRequest{item, ItemId(1)},
                  EnhanceRequest{item, 999}, EnhanceRequest{.Id = item, .MId = material, .FL = 1});
    const auto result = Ask<EnhanceReply>(NetworkKey::EnhanceWeapon, EnhanceRequest{item, material});
    // The result varies, so the test checks its bounds and that one material and one of the two
    // supplies are gone.
    EXPECT_GE(result.RE, 20);
    EXPECT_LE(result.RE, 100);
    EXPECT_EQ(Hero().FindItem(material), nullptr);
    EXPECT_EQ(Hero().FindItem(ItemId(109))->Units, 1);
}

TEST_F(Lobby, RepairsCostMoreForEnhancedThings) {
    Own(gold, 10'000);
    Own(5);
    const auto id = ItemId(5), before = Hero().Gold;
    server.Change(session, [&](Visit& visit) {
        auto& item = *visit.PlayedCharacter().FindItem(id);
        item.Durability = 0;
        // Worn out completely and raised through its experience, taken from the table for this
        // type of thing, so that the price reflects the improvement.
        item.Experience = GameData::ExpUpgradeItemDatas.at(3)->TotalExpPerLevel.at(10);
    });
    EXPECT_EQ(CodeOf(NetworkKey::RepairItems, RepairItemsRequest{{id}}), 0);
    EXPECT_EQ(before - Hero().Gold, 4088) << "as the game counts it";
}

TEST_F(Lobby, GemsGoIntoOpenSockets) {
    ReachLevel(8);
    Own(gold, 50'000);
    Own(gems, 100);
    Own(231, 4);
    std::vector<std::int64_t> ids;
    // The four gems lie in the bag as four items, so each has an id of its own.
    for (const auto& item : Hero().Items) {
        if (item.Kind == 231) ids.push_back(item.Id);
    }
    ASSERT_EQ(ids.size(), 4u);
    // Socket 2 is not open for him, 0 and 200 are no sockets, and the last request names a weapon
    // instead of a gem.
    ExpectRefused(NetworkKey::GemSocket, GemSocketRequest{ids[0], 2}, GemSocketRequest{ids[0], 0},
                  GemSocketRequest{ids[0], 200}, GemSocketRequest{ItemId(1), 1});
    EXPECT_EQ(CodeOf(NetworkKey::GemSocket, GemSocketRequest{ids[0], 1}), 0);
    // The first gem sits in this socket, and a second one must not push it out.
    ExpectRefused(NetworkKey::GemSocket, GemSocketRequest{ids[1], 1});
    // Three different loose gems are needed: here one is in a socket, one is named three times, or
    // there are just two.
    ExpectRefused(NetworkKey::CombineGems, CombineGemsRequest{{ids[0], ids[1], ids[2]}},
                  CombineGemsRequest{{ids[1], ids[1], ids[1]}}, CombineGemsRequest{{ids[1], ids[2]}});
}

TEST_F(Lobby, ThreeGemsBecomeOneOrComeBack) {
    ReachLevel(8);
    Own(gold, 2'000'000);
    bool hasFailed = false, hasWorked = false;
    // The outcome is a matter of luck, so it tries until both have been seen. At 8000 gold each,
    // 200 tries cost 1,600,000, which the gold above covers.
    for (int i = 0; i < 200 && !(hasFailed && hasWorked); ++i) {
        Own(231, 3);
        std::vector<std::int64_t> ids;
        for (const auto& item : Hero().Items) {
            // A failed try leaves two whole gems behind, so there can be more than three; the
            // request takes just the first three.
            if (item.Kind == 231 && ids.size() < 3) ids.push_back(item.Id);
        }
        const auto before = Hero().Gold;
        const auto reply = Ask<EnhanceReply>(NetworkKey::CombineGems, CombineGemsRequest{ids});
        // The fee is charged whether the gems are joined or not.
        EXPECT_EQ(Hero().Gold, before - 8'000);
        EXPECT_EQ(reply.RE, -1);
        if (reply.GE && reply.GE->SIID != 0) {
            hasWorked = true;
            EXPECT_EQ(reply.GE->SIID, 232);
            EXPECT_EQ(Hero().FindItem(ids[1]), nullptr);
            continue;
        }
        hasFailed = true;
        ASSERT_EQ(reply.IT.size(), 3u);
        for (std::size_t k = 0; k < 3; ++k) {
            // After a failure the three keep their ids, but one has sunk from 231 to 230. The
            // reply has to describe each gem, in the order of the request, as it now lies in the
            // bag.
            const bool isWhole = Hero().FindItem(ids[k])->Kind == 231;
            EXPECT_EQ(reply.IT[k], isWhole ? "231|231,2" : "230|230,1");
        }
        EXPECT_EQ(std::ranges::count(reply.IT, "231|231,2"), 2);
    }
    EXPECT_TRUE(hasFailed && hasWorked);
}

TEST_F(Lobby, ItemsMoveBetweenTheCharactersOfAnAccount) {
    ReachLevel(10);
    Own(gold, 50'000);
    Own(3, 6);
    Own(1);  // the simplest weapon
    const auto id = ItemId(3);
    server.Change(session, [&](Visit& visit) {
        // A skin belongs to one item through PIID, so it has to travel when the item moves.
        visit.PlayedCharacter().Skins.push_back({.WSID = 7, .IE = true, .PIID = id});
    });
    // The starting weapon, one id named twice, another weapon of the simplest kind and the first
    // aid kits all stay with their hero.
    ExpectRefused(NetworkKey::ShareItems, ShareItemsRequest{{ItemId(1)}}, ShareItemsRequest{{id, id}},
                  ShareItemsRequest{{Hero().Items.back().Id}}, ShareItemsRequest{{ItemId(106)}});
    const auto before = Hero().Gold;
    EXPECT_EQ(Ask<ShareItemsReply>(NetworkKey::ShareItems, ShareItemsRequest{{id}}).G, before - 2000);
    ExpectRefused(NetworkKey::ShareItems, ShareItemsRequest{{id}});
    // The first move and these four make five. ItemId is asked each time because the item of the
    // round before has left the bag.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(CodeOf(NetworkKey::ShareItems, ShareItemsRequest{{ItemId(3)}}), 0);
    ExpectRefused(NetworkKey::ShareItems, ShareItemsRequest{{ItemId(3)}});  // five a day

    Ask(NetworkKey::CreateCharacter,
        CreateCharacterRequest{.CID = 2, .N = "Hero2", .AID = FirstLookOf(2, 0)});
    ReachLevel(10);
    // The new hero sees what Hero1 has put in the common store, as it belongs to the account.
    const auto shared = Ask<SharedItemsReply>(NetworkKey::SharedItems).Items;
    ASSERT_EQ(shared.size(), 5u);
    EXPECT_EQ(shared[0]->WS->size(), 1u) << "it lies there as it was painted";
    const auto taken = Ask<TakeBackItemsReply>(NetworkKey::TakeBackItems, TakeBackItemsRequest{{id}}).Items;
    ASSERT_EQ(taken.size(), 1u);
    EXPECT_EQ(taken[0]->WS->size(), 1u) << "its paint goes with it";
    // The skin has moved and was not copied: the first hero no longer has it.
    EXPECT_TRUE(Player().Find("Hero1")->Skins.empty());
    ExpectRefused(NetworkKey::TakeBackItems, TakeBackItemsRequest{{id}});
    Own(gold, 5000);
    // Hero1 has used up his five for the day. The count is kept for each hero, so the second one
    // may still share.
    EXPECT_EQ(CodeOf(NetworkKey::ShareItems, ShareItemsRequest{{id}}), 0) << "each hero shares his own five";
}

TEST_F(Lobby, PlayersOfOneServerFindEachOther) {
    const auto first = session;
    EXPECT_EQ(CodeOf(NetworkKey::FriendService, FriendServiceRequest{.FI = "Hero1", .FN = "Ann"}), 0);
    const auto id = Player().Id;
    SignIn("Other1");
    ExpectRefused(NetworkKey::FriendService, FriendServiceRequest{.FI = "Hero1"}, FriendServiceRequest{});
    EXPECT_EQ(CodeOf(NetworkKey::FriendService, FriendServiceRequest{.FI = "Other1", .FN = "Bob"}), 0);
    // Type 0 looks at account names, 1 at the number of the account and 2 at hero names. Capitals
    // do not matter. "ero" is found inside Hero1, while "h" finds Hero1 but not Other1: short
    // texts match only the beginning.
    for (const auto& search : {FriendSearchRequest{"ann", 0}, FriendSearchRequest{std::to_string(id), 1},
                               FriendSearchRequest{"ero", 2}, FriendSearchRequest{"h", 2},
                               FriendSearchRequest{"HE", 2}, FriendSearchRequest{"an", 0}}) {
        const auto found = Ask<FriendSearchReply>(NetworkKey::FriendSearch, search).FRS;
        ASSERT_EQ(found.size(), 1u) << search.S;
        EXPECT_EQ(found[0]->PN, "Hero1");
    }
    // Signs with a meaning in SQL or in a search pattern are taken as plain text. "er" is inside
    // both names but too short to be looked for there. The last text needs its length, as it would
    // otherwise end at the zero.
    for (const auto& text : std::vector<std::string>{"%", "_", "' OR 1=1 --", "", "er", "\"", "hero1 hero",
                                                     "* player", std::string("x\0y", 3)})
        EXPECT_TRUE(
            Ask<FriendSearchReply>(NetworkKey::FriendSearch, FriendSearchRequest{text, 2}).FRS.empty())
            << text;
    // An unknown id is left out of the reply and does not spoil the rest.
    EXPECT_EQ(Ask<FriendListReply>(NetworkKey::FriendList, FriendListRequest{{"Hero1", "nobody"}}).FRS.size(),
              1u);
}

TEST_F(Lobby, ASearchHasPagesOfTwenty) {
    // Makes 25 heroes, Wolf10 to Wolf34, so that one full page and five more come out.
    for (int i = 10; i < 35; ++i) {
        const auto name = "Wolf" + std::to_string(i);
        SignIn(name);
        Ask(NetworkKey::FriendService, FriendServiceRequest{.FI = name, .FN = name});
    }
    const auto names = [&](std::int16_t page) {
        std::vector<std::string> found;
        for (const auto& each :
             Ask<FriendSearchReply>(NetworkKey::FriendSearch, FriendSearchRequest{"wolf", 2, page}).FRS)
            found.push_back(each->PN);
        return found;
    };
    const auto first = names(0), second = names(2);
    EXPECT_EQ(first.size(), 20u);
    // Pages 0 and 1 are the same, so the second page has number 2. It starts with the 21st hero,
    // Wolf30.
    EXPECT_EQ(names(1), first);  // whom a client turns back to
    ASSERT_EQ(second.size(), 5u);
    EXPECT_EQ(second[0], "Wolf30");
    EXPECT_TRUE(names(3).empty());

    SignIn("Wolf");
    Ask(NetworkKey::FriendService, FriendServiceRequest{.FI = "Wolf", .FN = "Wolf"});
    for (const int type : {FriendSearchRequest::ByAccountName, FriendSearchRequest::ByCharacterName}) {
        const auto found =
            Ask<FriendSearchReply>(NetworkKey::FriendSearch, FriendSearchRequest{"wolf", type});
        // He signed up last, but an exact name comes before those that merely begin with it.
        EXPECT_EQ(found.FRS[0]->PN, "Wolf") << "the one who is called so, by " << type;
    }
}

TEST_F(Lobby, TheBestOfTheDayArePaidWhenItIsOver) {
    server.scores.Add(Hero().Id, RankCategory::KILL, 12, now);
    const auto list = Ask<RankingListReply>(NetworkKey::RankingList,
                                            RankingListRequest{RankCategory::KILL, RankingPeriod::DAILY});
    ASSERT_EQ(list.lstData.size(), 1u);
    EXPECT_EQ(list.lstData[0]->score, 12);
    EXPECT_EQ(list.sysAvatarId, 100001);
    const auto none = Ask<RankingListReply>(NetworkKey::RankingList,
                                            RankingListRequest{RankCategory::MVP, RankingPeriod::DAILY});
    ASSERT_EQ(none.lstData.size(), 1u);
    // Without any results the list still holds one entry, whose rank 0 says that there is no
    // place.
    EXPECT_EQ(none.lstData[0]->rank, 0);
    // The day is not over, so his first place does not count as a previous one yet.
    EXPECT_TRUE(Ask<PreviousRanksReply>(NetworkKey::PreviousRanks).lstPreviousRank.empty());

    Pass(3 * 24 * 3600);  // he comes back late
    EXPECT_EQ(Ask<PreviousRanksReply>(NetworkKey::PreviousRanks).lstPreviousRank.size(), 1u);
    Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).P.at(0)->lstRankPrevious.size(), 1u) << "for others to see";
    EXPECT_EQ(Ask<RankingResultReply>(NetworkKey::RankingResult).lstData.size(), 1u);
    const auto mails = Player().Mails.size();
    // The client may report this twice, but the prize is sent once.
    for (int i = 0; i < 2; ++i) Ask(NetworkKey::RankingResultSeen);
    ASSERT_EQ(Player().Mails.size(), mails + 1);
    EXPECT_EQ(Player().Mails.back().Content, "Mail_content_18") << "the most kills of the day";
    EXPECT_TRUE(Ask<RankingResultReply>(NetworkKey::RankingResult).lstData.empty());
}

TEST_F(Lobby, WhoPlaysOnBeforeHeSeesHisRankingsIsPaidForEachDay) {
    const auto mails = Player().Mails.size();
    for (int day = 0; day < 3; ++day) {
        server.scores.Add(Hero().Id, RankCategory::KILL, 12, now);
        Pass(24 * 3600);
    }
    const auto days = [&] {
        // Counts daily results only, since weeks or months may end in these three days too. For
        // the same reason the mails below are counted with at least.
        return std::ranges::count(Ask<RankingResultReply>(NetworkKey::RankingResult).lstData,
                                  RankingPeriod::DAILY, [](const auto& each) { return each->rankType; });
    };
    EXPECT_EQ(days(), 3);
    for (int i = 0; i < 2; ++i) Ask(NetworkKey::RankingResultSeen);
    EXPECT_GE(Player().Mails.size(), mails + 3);
    EXPECT_EQ(days(), 0);
}

TEST_F(Lobby, APlaceThatIsUnpaidIsToldAlsoAfterADayWithoutSuccess) {
    server.scores.Add(Hero().Id, RankCategory::KILL, 12, now);
    Pass(24 * 3600);
    // On the second day he has 1 kill and twenty others have 2, so he is 21st and gets no place.
    server.scores.Add(Hero().Id, RankCategory::KILL, 1, now);
    for (int i = 0; i < 20; ++i) {
        SignIn("Better" + std::to_string(i));
        server.scores.Add(Hero().Id, RankCategory::KILL, 2, now);
    }
    Pass(24 * 3600);
    TalkAs("Hero1");
    const auto places = [&] { return Ask<PreviousRanksReply>(NetworkKey::PreviousRanks).lstPreviousRank; };
    // The place is the one from the first day. It stays until he has seen it and been paid, even
    // though a later day brought none.
    EXPECT_EQ(places().size(), 1u);
    Ask(NetworkKey::RankingResultSeen);
    EXPECT_TRUE(places().empty());
}

TEST_F(Lobby, OfOldRankingsOnlyThePlacesAreKept) {
    // The kills fall from 100 to 79. The last to sign in has 79 and is 22nd, outside the 20
    // places, and hasScore asks about him.
    for (int i = 0; i < 22; ++i) {
        SignIn("Fighter" + std::to_string(i));
        server.scores.Add(Hero().Id, RankCategory::KILL, 100 - i, now);
    }
    const auto day = now.Date();
    const auto hasScore = [&] {
        return server.scores.ScoreOf(Hero().Id, RankingPeriod::DAILY, RankCategory::KILL, day) > 0;
    };
    EXPECT_TRUE(hasScore());
    Pass(40 * 86400);
    // Old scores are to be gone after new ones have been added. A hundred additions leave room for
    // a clearing that does not happen with each of them.
    for (int i = 0; i < 100; ++i) server.scores.Add(Hero().Id, RankCategory::KILL, 1, now);
    EXPECT_FALSE(hasScore());
    EXPECT_EQ(server.scores.Best(RankingPeriod::DAILY, RankCategory::KILL, day).size(), 20u);
}

TEST_F(Lobby, ADayThatWasFarAheadIsForgotten) {
    // The clock stays, jumps a year ahead and returns to where it was. The account has to follow
    // it back instead of waiting for the later day to come.
    for (const double days : {0, 365, -365}) {
        now += TimeSpan::FromDays(days);
        SignIn("Hero1");
        EXPECT_EQ(Player().Today, now.Date());
    }
}

TEST_F(Lobby, ARaceIsEnteredAndPaidOnce) {
    const auto before = Hero().Gold;
    EXPECT_EQ(Ask<JoinRaceReply>(NetworkKey::JoinRace).gold, before - 500);
    EXPECT_NE(Ask(NetworkKey::JoinRace).EC, 0);
    EXPECT_EQ(Ask<RaceResultReply>(NetworkKey::RaceResult).data->playerNameJoined, "Hero1");
    EXPECT_EQ(Ask<RaceStandingsReply>(NetworkKey::RaceStandings, RaceStandingsRequest{RaceType::SCORE})
                  .lstData.size(),
              1u);
    const auto mails = Player().Mails.size();
    // A race that still runs has no result, so reporting it as seen pays nothing.
    Ask(NetworkKey::RaceResultSeen);  // it still runs
    EXPECT_EQ(Player().Mails.size(), mails);
    server.scores.AddToRace(Hero().Id, 300, 1000, RaceAt(now), now);

    Pass(7 * 24 * 3600);
    const auto result = Ask<RaceResultReply>(NetworkKey::RaceResult);
    EXPECT_EQ(result.data->playerRaces.size(), 1u);
    // The result of the old race remains to be seen, but he is free to enter a new one.
    EXPECT_EQ(result.data->playerNameJoined, "");
    EXPECT_EQ(result.rank, 1);

    // He does not look at it, and enters the next ones.
    Own(gold, 1000);
    EXPECT_EQ(Ask(NetworkKey::JoinRace).EC, 0);
    server.scores.AddToRace(Hero().Id, 200, 1000, RaceAt(now), now);
    Pass(7 * 24 * 3600);
    EXPECT_EQ(Ask(NetworkKey::JoinRace).EC, 0);
    Pass(7 * 24 * 3600);
    const auto latest = Ask<RaceResultReply>(NetworkKey::RaceResult);
    ASSERT_EQ(latest.data->playerRaces.size(), 1u);
    EXPECT_EQ(latest.data->playerRaces[0]->score, 200) << "the last one in which he has won points";
    for (int i = 0; i < 2; ++i) Ask(NetworkKey::RaceResultSeen);
    // Two races brought points and so two mails. The third, in which he scored nothing, adds none,
    // and neither does the second report.
    EXPECT_EQ(Player().Mails.size(), mails + 2);
}

TEST_F(Lobby, WhoIsDeletedLeavesTheRaceToAnother) {
    const auto joined = [this] {
        return Ask<RaceResultReply>(NetworkKey::RaceResult).data->playerNameJoined;
    };
    Ask(NetworkKey::JoinRace);
    Ask<CreateCharacterReply>(NetworkKey::CreateCharacter,
                              CreateCharacterRequest{.CID = 2, .N = "Second1", .AID = FirstLookOf(2, 0)});
    // The new hero is the one played now, but the account's entry still belongs to Hero1, so there
    // is one racer for each account.
    EXPECT_EQ(joined(), "Hero1");
    EXPECT_EQ(CodeOf(NetworkKey::DeleteCharacter, DeleteCharacterRequest{"Hero1"}), 0);
    EXPECT_EQ(joined(), "");
    EXPECT_EQ(Ask(NetworkKey::JoinRace).EC, 0);
    EXPECT_EQ(joined(), "Second1");
}

TEST_F(Lobby, OfEqualsTheFirstIsTheBetter) {
    Pass(24 * 3600);
    std::vector<std::int64_t> heroes;
    const auto enter = [&](const std::string& name) {
        SignIn(name, 3);
        Ask(NetworkKey::JoinRace);
        heroes.push_back(Hero().Id);
    };
    const auto score = [&](int hero, int points) {
        // Puts a minute between results, so that there is always a first among equals.
        Pass(60);
        server.scores.AddToRace(heroes[hero], points, 1000, RaceAt(now), now);
        server.scores.Add(heroes[hero], RankCategory::SCORE, points, now);
    };
    const auto board = [&] {
        std::string names;
        for (const auto& racer :
             Ask<RaceStandingsReply>(NetworkKey::RaceStandings, RaceStandingsRequest{RaceType::SCORE})
                 .lstData)
            names += Join(racer->characterName, " ", std::to_string(racer->score), " ");
        return names;
    };
    const auto ranking = [&] {
        std::string names;
        for (const auto& place :
             Ask<RankingListReply>(NetworkKey::RankingList,
                                   RankingListRequest{RankCategory::SCORE, RankingPeriod::DAILY})
                 .lstData)
            names += Join(std::to_string(place->rank), " ", place->characterName, " ");
        return names;
    };
    for (const auto* name : {"Ada1", "Bob1", "Cleo1"}) enter(name);
    // Nobody has points yet, so the order is that of joining.
    EXPECT_EQ(board(), "Ada1 0 Bob1 0 Cleo1 0 ");
    score(2, 700);
    score(1, 900);
    score(0, 900);
    // Bob and Ada both have 900, but Bob got there a minute earlier.
    EXPECT_EQ(board(), "Bob1 900 Ada1 900 Cleo1 700 ");
    EXPECT_EQ(ranking(), "1 Bob1 2 Ada1 3 Cleo1 ");
    // Cleo goes from 700 to 1500, which the race counts as its target of 1000. Bob reaches 1000 a
    // minute later and so comes second.
    score(2, 800);  // over the target
    score(1, 100);
    EXPECT_EQ(board(), "Cleo1 1000 Bob1 1000 Ada1 900 ");
    const auto first = Ask<RankingListReply>(NetworkKey::RankingList,
                                             RankingListRequest{RankCategory::SCORE, RankingPeriod::MONTHLY});
    // The ranking has no target: Cleo keeps her 1500 there and leads Bob with 1000.
    EXPECT_EQ(first.lstData[0]->characterName, "Cleo1");
    EXPECT_EQ(first.lstData[0]->characterID, 3) << "the class";
}

TEST_F(Lobby, NobodyChoosesWhomHeRacesAgainst) {
    for (int i = 0; i < 100; ++i) {
        SignIn("Racer" + std::to_string(100 + i));
        EXPECT_EQ(Ask(NetworkKey::JoinRace).EC, 0);
    }
    Pass(24 * 3600);
    const auto heat =
        Ask<RaceStandingsReply>(NetworkKey::RaceStandings, RaceStandingsRequest{RaceType::SCORE}).lstData;
    ASSERT_EQ(heat.size(), 50u);
    // The last to join, Racer199, is asking. If heats were filled in order of joining, his would
    // be Racer150 to Racer199, and with equal scores Racer150 would stand on top.
    EXPECT_NE(heat[0]->characterName, "Racer150") << "those who have joined together";
}

TEST_F(Lobby, WhoEntersARaceLateIsOnItsBoard) {
    // The race has been running for a day, so each of these is a late entry.
    Pass(24 * 3600);
    for (int i = 0; i < 130; ++i) {
        const auto name = "Racer" + std::to_string(100 + i);
        SignIn(name);
        Ask(NetworkKey::JoinRace);
        const auto heat =
            Ask<RaceStandingsReply>(NetworkKey::RaceStandings, RaceStandingsRequest{RaceType::SCORE}).lstData;
        // He has to find himself exactly once on the board that he is shown. With 50 to a heat,
        // 130 racers need at least three boards, so new ones must open as they fill up.
        ASSERT_EQ(std::ranges::count(heat, name, &RacerRecord::characterName), 1) << name;
    }
}

TEST_F(Lobby, AClientThatNamesNoHeroPlaysTheOneOfLastTime) {
    const CreateCharacterRequest second{.CID = 2, .N = "Second1", .AID = FirstLookOf(2, 0)};
    ASSERT_EQ(Ask<CreateCharacterReply>(NetworkKey::CreateCharacter, second).EC, 0);
    SignIn("Hero1");
    // The name given to SignIn chooses the account here, not the hero: the one played last comes
    // back.
    EXPECT_EQ(Hero().Name, "Second1");
    // The setting is saved for Second1, who is being played, and marks him as waiting for
    // deletion. The next sign-in then has to pass him over.
    server.accounts.SaveSetting(Hero().Id, R"({"TimeStartDeleteCharacter":"2030-05-06 12:00:00"})", now);
    SignIn("Hero1");
    EXPECT_EQ(Hero().Name, "Hero1") << "the other one is being deleted";
}

}  // namespace
