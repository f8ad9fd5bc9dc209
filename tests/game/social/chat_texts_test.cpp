/*
 * Checks the chat's text helpers against fixed tables of input and expected output. Player-typed
 * messages go through escaping, then through the rich text parser and a real text element, so a
 * message must come back letter for letter and still fit its width. The other tests pin down the
 * order of names in a two-player channel and the rounding of elapsed times.
 */
#include "engine/canvas/text.h"
#include "engine/text/rich_text.h"
#include "game/net/network_manager.h"
#include "game/social/chat_friend_element.h"
#include "game/social/chat_message_element.h"
#include "game/ui/time_ago.h"
#include "tests/world_test.h"

namespace {

class ChatTexts : public WorldTest {};

TEST_F(ChatTexts, AreShownAsTheyWereWritten) {
    std::string longText;
    // Each round adds 4 code points in 11 bytes, so the message ends at 500 code points but 1375
    // bytes, with characters of one, three and four bytes mixed.
    for (int i = 0; i < 125; ++i) longText += "ไท👍x";
    const std::string hostile[] = {"<size=9999>big</size>",
                                   "<color=#00000000>hidden",
                                   "<link=\"x\">here</link>",
                                   "<br><br><br>",
                                   "<sprite=\"sprite_assets\" name=\"gold\">",
                                   "<sprite=\"chat_sprite_assets\" index=99>",
                                   "<sprite=\"chat_sprite_assets\" index=-1>",
                                   "<sprite=\"chat_sprite_assets\" index=1 color=#FF0000>",
                                   "<sprite=\"chat_sprite_assets\" index=",
                                   "<<<<",
                                   "<<b>>",
                                   "\x01\x02\x7f\t\r\n\x1b[31m",
                                   "{0} %s %n",
                                   "\u202Eright to left\u202C",
                                   "\u2066\u2067\u2069\u200F",
                                   "Xin chào, สวัสดี, مرحبا, שלום, 你好, "
                                   "👩‍👩‍👧‍👦🏳️‍🌈",
                                   "\xff\xfe broken \xc3",
                                   longText,
                                   ""};
    const auto text = Object::Create("text")->Add<Text>();
    for (const auto& message : hostile) {
        // Escaping and parsing must cancel out: markup, control characters, broken UTF-8 and the
        // empty string all come back unchanged as letters. Sprite tags with another asset, an
        // extra attribute or index 99 or -1 count as letters too.
        const auto shown = ChatMessageElement::WithPictures(message);
        EXPECT_EQ(RichText(shown).letters, message);
        text->text = shown;
        // Layout must also cope with each message; the limit leaves one unit of slack over the 800
        // offered.
        EXPECT_LT(text->PreferredSize(800).x, 801) << message;
    }
    const std::string smile = "<sprite=\"chat_sprite_assets\" index=0>";
    // A typed "<" is doubled so that it reads as a letter, while a well-formed chat sprite tag
    // passes through untouched, even twice in a row.
    EXPECT_EQ(ChatMessageElement::WithPictures("a<b>" + smile + smile + "!"), "a<<b>" + smile + smile + "!");
}

TEST_F(ChatTexts, BothPlayersNameTheirConversationAlike) {
    // Case is ignored first, so "ann" precedes "Bob", though a plain byte comparison would reverse
    // them. Names differing only in case put the lowercase letter first at the first difference,
    // and a prefix precedes the longer name.
    const std::pair<const char*, const char*> pairs[] = {
        {"ann", "Bob"}, {"abc", "ABC"}, {"aB", "Ab"}, {"a", "ab"}};
    for (const auto& [first, second] : pairs) {
        const auto name = std::string(first) + "_" + second;
        EXPECT_EQ(ChatFriendElement::ChannelNameOf(first, second), name);
        // Swapping the arguments must not change the name, or the two players would end up in
        // different channels.
        EXPECT_EQ(ChatFriendElement::ChannelNameOf(second, first), name);
    }
}

TEST_F(ChatTexts, TellHowLongSomebodyIsAway) {
    // The unit is chosen before rounding: 59 min 40 s is still under an hour, so it gives "60m",
    // not "1h". 36.1 hours is about 1.504 days and rounds to "2d". Negative ages and half a minute
    // give "1m", the smallest result here.
    const std::pair<double, const char*> cases[] = {{-100, "1m"},
                                                    {30, "1m"},
                                                    {61, "1m"},
                                                    {91, "2m"},
                                                    {59 * 60 + 40, "60m"},
                                                    {3601, "1h"},
                                                    {23 * 3600 + 40 * 60, "24h"},
                                                    {36.1 * 3600, "2d"},
                                                    {45 * 86400, "45d"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(TimeAgo(NetworkManager::GetServerTime() - TimeSpan::FromSeconds(seconds)), text);
    // The optional second argument caps the days: 45 becomes 30, while the same age without it
    // gives "45d" above.
    EXPECT_EQ(TimeAgo(NetworkManager::GetServerTime() - TimeSpan::FromDays(45), 30), "30d");
}

}  // namespace
