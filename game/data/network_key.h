/*
 * Ties message numbers to the records that travel with them. A key holds one int and carries its
 * two records in its type alone, so code that is given a key can deduce both records from it and
 * still turn it into a number where an int is needed. The records are merely declared here, which
 * spares the header any include; whoever touches their fields must include their definitions. Both
 * ends of the connection have to agree on a number, so a key in use keeps the one it has.
 */
#pragma once

/// A request and its reply have the same key, which knows their records. What the server tells by itself has
/// only the second one.
template <class Request, class Reply>
struct MessageKey {
    // The only data of a key. Request and Reply are not used in the body, so each may be void or a
    // struct that is not defined yet. There is no constructor; the braces fill this field, as
    // DeviceSession{1} does with 1.
    int number;
    // Not explicit, so a key fits a comparison, a case label or an int parameter: LoginApple
    // becomes 52. The record types are lost on the way, so a function that needs them must take
    // the key itself.
    constexpr operator int() const { return number; }
};

/// What a message is about.
struct NetworkKey {
    // The account
    static constexpr int None = 0;
    // Writing struct before the name declares the record in the namespace around NetworkKey if it
    // is not known yet. A misspelled name therefore compiles here as a new struct, and the error
    // appears only where its definition is needed.
    static constexpr MessageKey<struct Request0, struct Respond3> DeviceSession{1};
    // This and the next four keys are of one type, so overloads and templates cannot tell them
    // apart; the number has to be looked at.
    static constexpr MessageKey<struct Request1, struct Respond5> LoginGuest{2};  // the login types
    static constexpr MessageKey<struct Request1, struct Respond5> LoginGoogle{3};
    static constexpr MessageKey<struct Request1, struct Respond5> LoginFacebook{4};
    static constexpr MessageKey<struct Request1, struct Respond5> LoginGameCenter{5};
    // Does not follow on 2 to 5, so a range test for the login types would miss it.
    static constexpr MessageKey<struct Request1, struct Respond5> LoginApple{52};
    // Has records of its own, so code written for the login types' Request1 and Respond5 does not
    // fit it.
    static constexpr MessageKey<struct Request50, struct Respond6> Login{6};
    static constexpr MessageKey<void, struct Respond> Logout{7};
    // Of the same type as Logout, though nobody asks for it. A void Request stands for a push as
    // well as for a request without a record, and the type does not show which.
    static constexpr MessageKey<void, struct Respond> SessionTakenOver{8};  // push
    // Plain Respond is the base of richer replies such as Respond53, so a key that names it
    // promises no further fields.
    static constexpr MessageKey<struct Request2, struct Respond> LinkAccount{18};
    static constexpr MessageKey<void, struct Respond4> ServerTime{31};
    static constexpr MessageKey<void, struct Respond> DeleteAccount{37};

    // Characters
    static constexpr MessageKey<struct Request14, struct Respond18> CreateCharacter{9};
    static constexpr MessageKey<struct Request15, struct Respond69> SelectCharacter{10};
    static constexpr MessageKey<struct Request16, struct Respond> DeleteCharacter{17};
    // The request is a Data record. The template takes whatever type it is given and does not look
    // at its name.
    static constexpr MessageKey<struct Data5, struct Respond> SkillLevel{21};
    static constexpr MessageKey<void, struct Respond11> Penance{35};
    static constexpr MessageKey<void, struct Respond17> AvatarList{47};
    static constexpr MessageKey<struct Request24, struct Respond> WearAvatar{48};

    // Items
    static constexpr MessageKey<void, struct Respond22> Inventory{11};
    // EnhanceNeeds and SharedItemDetail use the same two records, so a change to Request23 or
    // Respond25 touches 12, 26 and 63 together.
    static constexpr MessageKey<struct Request23, struct Respond25> ItemDetail{12};
    static constexpr MessageKey<struct Request18, struct Respond> InventoryOrder{13};
    static constexpr MessageKey<struct Request22, struct Respond24> DeleteItems{14};
    static constexpr MessageKey<struct Request21, struct Respond> RepairItems{15};
    static constexpr MessageKey<struct Request20, struct Respond23> Equipment{16};
    static constexpr MessageKey<void, struct Respond71> SharedItems{20};
    static constexpr MessageKey<struct Request5, struct Respond> GemSocket{25};
    static constexpr MessageKey<struct Request23, struct Respond25> EnhanceNeeds{26};
    // Of one type with EnhanceRing: the compiler does not notice if 27 and 28 are swapped.
    // CombineGems shares the reply but not the request.
    static constexpr MessageKey<struct Request7, struct Respond10> EnhanceWeapon{27};
    static constexpr MessageKey<struct Request7, struct Respond10> EnhanceRing{28};
    static constexpr MessageKey<struct Request6, struct Respond10> CombineGems{29};
    // The types are those of DeleteItems, so mixing up 14 and 49 still compiles.
    static constexpr MessageKey<struct Request22, struct Respond24> DeleteSharedItems{49};
    static constexpr MessageKey<struct Request53, struct Respond76> CreateWeaponSkin{57};
    static constexpr MessageKey<struct Request54, struct Respond76> EditWeaponSkin{58};
    static constexpr MessageKey<struct Request55, struct Respond> WearWeaponSkin{59};
    static constexpr MessageKey<struct Request56, struct Respond> TakeOffWeaponSkins{60};
    static constexpr MessageKey<struct Request51, struct Respond72> ShareItems{61};
    static constexpr MessageKey<struct Request52, struct Respond73> TakeBackItems{62};
    static constexpr MessageKey<struct Request23, struct Respond25> SharedItemDetail{63};

    // Mail, gifts and rewards
    static constexpr MessageKey<void, struct Respond7> MailList{19};
    static constexpr MessageKey<struct Request3, struct Respond8> ReadMail{22};
    // MailAttachments sends the same Request4. The request type alone does not say whether a mail
    // is to be deleted or emptied; the key must come with it.
    static constexpr MessageKey<struct Request4, struct Respond> DeleteMail{23};
    static constexpr MessageKey<struct Request4, struct Respond9> MailAttachments{24};
    // Request45 names the cards in one string, and Respond54 brings items and skin textures in two
    // separate lists. match_result_records.h gives the same number and records, and the two must
    // stay equal.
    static constexpr MessageKey<struct Request45, struct Respond54> ResultReward{30};
    static constexpr MessageKey<void, struct Respond20> StarPoints{33};
    static constexpr MessageKey<struct Request17, struct Respond21> StarReward{34};
    static constexpr MessageKey<struct Request8, struct Respond12> GiftCode{36};
    static constexpr MessageKey<void, struct Respond81> DailyLogin{64};
    static constexpr MessageKey<struct Request64, struct Respond82> DailyLoginReward{65};
    static constexpr MessageKey<void, struct Respond83> DailyQuests{71};
    // Request65 also serves NewQuest, but the replies differ, so the reply has to be read by key
    // and not by request type.
    static constexpr MessageKey<struct Request65, struct Respond84> QuestReward{72};
    static constexpr MessageKey<struct Request65, struct Respond85> NewQuest{73};

    // Friends
    static constexpr MessageKey<struct Request9, struct Respond> FriendService{38};
    // Request10 is answered with Respond13 here and with RelationshipList under Relationships.
    static constexpr MessageKey<struct Request10, struct Respond13> FriendList{39};
    static constexpr MessageKey<struct Request12, struct Respond14> FriendSearch{40};
    static constexpr MessageKey<struct Request11, struct Respond> AnswerFriend{41};
    static constexpr MessageKey<struct Request63, struct Respond13> FriendsById{45};

    // The friends service
    static constexpr MessageKey<struct Request10, struct RelationshipList> Relationships{400};
    // Relationship is the request here and the record of the pushes 404 to 406, so a changed field
    // counts in both directions.
    static constexpr MessageKey<struct Relationship, struct RelationshipReply> AddFriend{401};
    static constexpr MessageKey<struct Relationship, struct Respond> RemoveRelationship{402};
    // Takes a PresenceRequest, whereas PresenceChanged brings a Relationship; the one cannot be
    // read as the other.
    static constexpr MessageKey<struct PresenceRequest, struct Respond> SetPresence{403};
    // pushes
    static constexpr MessageKey<void, struct Relationship> RelationshipAdded{404};
    static constexpr MessageKey<void, struct Relationship> RelationshipRemoved{405};
    static constexpr MessageKey<void, struct Relationship> PresenceChanged{406};

    // The chat service
    static constexpr MessageKey<struct ChannelRequest, struct Respond> JoinChannel{420};
    static constexpr MessageKey<struct ChannelRequest, struct Respond> LeaveChannel{421};
    // The same ServiceMessage comes back in MessageReceived, while the sender's own answer is a
    // ServiceMessageReply.
    static constexpr MessageKey<struct ServiceMessage, struct ServiceMessageReply> SendMessage{422};
    static constexpr MessageKey<struct HistoryRequest, struct ServiceMessageList> ChatHistory{423};
    // pushes
    static constexpr MessageKey<void, struct ServiceMessage> MessageReceived{424};
    static constexpr MessageKey<void, struct ParticipantNews> ParticipantChanged{425};

    // The shop
    static constexpr MessageKey<void, struct Respond68> ShopList{42};
    static constexpr MessageKey<struct Request48, struct Respond15> Purchase{43};
    static constexpr MessageKey<struct Request13, struct Respond16> BoxContents{46};

    // Rankings and the race
    static constexpr MessageKey<void, struct Respond90> RankingConfig{74};
    static constexpr MessageKey<void, struct Respond87> PreviousRanks{75};
    static constexpr MessageKey<void, struct Respond88> RankingResult{76};
    // Without a request record, the key has no field that could say which result was seen.
    // RaceResultSeen is alike.
    static constexpr MessageKey<void, struct Respond> RankingResultSeen{77};
    static constexpr MessageKey<struct Request67, struct Respond89> RankingList{78};
    static constexpr MessageKey<void, struct Respond91> RaceConfig{79};
    static constexpr MessageKey<void, struct Respond92> RaceResult{80};
    static constexpr MessageKey<void, struct Respond> RaceResultSeen{81};
    static constexpr MessageKey<struct Request68, struct Respond93> RaceStandings{82};
    static constexpr MessageKey<void, struct Respond94> JoinRace{83};

    // The room
    static constexpr MessageKey<void, struct Respond> StopMatching{32};
    static constexpr MessageKey<struct Request25, struct Respond> AutoMatch{100};
    // The answer is Respond31, but the push TeamChanged carries Respond32, so each needs its own
    // handling.
    static constexpr MessageKey<struct Request27, struct Respond31> ChangeTeam{101};
    static constexpr MessageKey<void, struct Respond> Ready{102};
    static constexpr MessageKey<struct Request29, struct Respond> StartMatch{103};
    static constexpr MessageKey<struct Request30, struct Respond> LeaveRoom{104};
    // Its records are Request28 and Respond30. The struct PlayerInfo in match_result_records.h is
    // not one of them.
    static constexpr MessageKey<struct Request28, struct Respond30> PlayerInfo{111};
    static constexpr MessageKey<struct Request26, struct Respond> EnterRoom{121};
    static constexpr MessageKey<struct Request57, struct Respond> CreateRoom{126};
    static constexpr MessageKey<struct Request58, struct Respond> InviteFriend{127};
    static constexpr MessageKey<struct Request59, struct Respond> JoinRoom{128};
    static constexpr MessageKey<void, struct Respond78> RoomList{129};
    static constexpr MessageKey<struct Request60, struct Respond> RoomSettings{130};
    static constexpr MessageKey<struct Request61, struct Respond> KickPlayer{131};
    static constexpr MessageKey<struct Request62, struct Respond> ChangeHost{132};
    // The next number, 134, belongs to MatchState in match_state_records.h, and 187, after
    // HostChanged, to EnemiesGone.
    static constexpr MessageKey<struct Request66, struct Respond> CloseMatch{133};
    // pushes
    static constexpr MessageKey<void, struct Respond29> Room{151};
    static constexpr MessageKey<void, struct Respond27> PlayerJoined{152};
    static constexpr MessageKey<void, struct Respond34> MatchCountdown{153};
    static constexpr MessageKey<void, struct Respond28> MatchTime{154};
    static constexpr MessageKey<void, struct Respond32> TeamChanged{155};
    static constexpr MessageKey<void, struct Respond33> ReadyChanged{156};
    static constexpr MessageKey<void, struct Respond> MatchFound{161};
    // Lies between ItemHealed, 172, and OtherItemHealed, 174: room and match pushes are mixed, so
    // a number range does not separate them.
    static constexpr MessageKey<void, struct Respond52> PlayerLeft{173};
    static constexpr MessageKey<void, struct Respond67> MatchCancelled{183};
    static constexpr MessageKey<void, struct Respond77> RoomInvitation{184};
    static constexpr MessageKey<void, struct Respond79> RoomSettingsChanged{185};
    static constexpr MessageKey<void, struct Respond80> HostChanged{186};

    // The match
    static constexpr MessageKey<struct Request31, void> MoveSamples{105};
    // Void on both sides: the key describes no record at all, and the number says everything it
    // can.
    static constexpr MessageKey<void, void> Fire{106};
    static constexpr MessageKey<struct Request33, void> BulletHitObstacle{107};
    static constexpr MessageKey<struct Request36, struct Respond41> SwitchWeapon{108};
    static constexpr MessageKey<struct Request37, struct Respond42> ReloadWeapon{109};
    static constexpr MessageKey<struct Request32, void> HitPlayer{110};
    static constexpr MessageKey<struct Request38, struct Respond56> UseSkill{112};
    static constexpr MessageKey<struct Request39, void> PlaceMachineHeal{113};
    static constexpr MessageKey<struct Request41, void> AskMachineHeal{114};
    static constexpr MessageKey<struct Request34, void> HitMachineHeal{115};
    static constexpr MessageKey<struct Request42, void> Fall{116};
    static constexpr MessageKey<struct Request43, struct Respond50> UseItem{117};
    static constexpr MessageKey<struct Request44, void> AssistOrRevenge{118};
    static constexpr MessageKey<void, struct Respond55> SpawnInfo{120};
    static constexpr MessageKey<struct Request40, void> PlaceSnare{122};
    static constexpr MessageKey<struct Request46, void> RemoveSnare{123};
    static constexpr MessageKey<void, struct Respond> PlayerIdle{125};
    // pushes
    static constexpr MessageKey<void, struct Respond53> MatchResult{157};
    static constexpr MessageKey<void, struct Respond36> OtherPlayerMoved{158};
    static constexpr MessageKey<void, struct Respond38> OtherBulletHitObstacle{159};
    static constexpr MessageKey<void, void> LocalPlayerDied{160};
    static constexpr MessageKey<void, struct Respond37> PlayerHit{163};
    static constexpr MessageKey<void, struct Respond35> PlayerSpawned{164};
    static constexpr MessageKey<void, struct Respond43> HealSkill{165};
    static constexpr MessageKey<void, struct Respond44> ShockWave{166};
    static constexpr MessageKey<void, struct Respond48> MachineHealed{167};
    static constexpr MessageKey<void, struct Respond39> MachineHealHit{168};
    static constexpr MessageKey<void, struct Respond45> Buff{169};
    static constexpr MessageKey<void, struct Respond46> MachineHealPlaced{170};
    static constexpr MessageKey<void, struct Respond49> PlayerFell{171};
    static constexpr MessageKey<void, struct Respond51> ItemHealed{172};
    // Shares Respond51 with ItemHealed, so only 172 or 174 tells the two apart.
    static constexpr MessageKey<void, struct Respond51> OtherItemHealed{174};
    // ContentionNotice and OccupyNotice have this same type, without records, and differ by number
    // alone.
    static constexpr MessageKey<void, void> MatchNotice{175};
    static constexpr MessageKey<void, struct Respond57> ShieldBuff{176};
    static constexpr MessageKey<void, struct Respond58> GallopBuff{177};
    static constexpr MessageKey<void, struct Respond59> TenacityBuff{178};
    static constexpr MessageKey<void, struct Respond60> PoisonDebuff{179};
    static constexpr MessageKey<void, struct Respond61> SnareRemoved{180};
    static constexpr MessageKey<void, struct Respond47> SnarePlaced{182};
    static constexpr MessageKey<void, struct Respond62> ContentionScore{201};
    static constexpr MessageKey<void, struct Respond63> ContentionCapture{202};
    static constexpr MessageKey<void, void> ContentionNotice{203};
    static constexpr MessageKey<void, struct Respond64> OccupyScore{301};
    static constexpr MessageKey<void, struct Respond65> OccupyFlags{302};
    static constexpr MessageKey<void, struct Respond66> OccupyScorers{303};
    static constexpr MessageKey<void, void> OccupyNotice{304};

    // What the host tells for a bot; 1002, 1005, 1008 and 1009 are taken too
    static constexpr MessageKey<struct Request31, void> BotMoved{1000};
    // Takes the record of HitPlayer, as BotMoved takes that of MoveSamples. The numbers have no
    // fixed distance: 105 goes with 1000, but 110 with 1001.
    static constexpr MessageKey<struct Request32, void> BotHitPlayer{1001};
    static constexpr MessageKey<void, struct Respond44> BotShockWave{1003};
    // Respond35 is also the record of PlayerSpawned, so a change to it reaches players and bots
    // alike.
    static constexpr MessageKey<void, struct Respond35> BotSpawned{1004};
    static constexpr MessageKey<struct Request41, void> BotAsksMachineHeal{1006};

    // Data11::TakeReward copies six fields of Respond70 into the score, so these must keep types
    // that fit those in Data11.
    static constexpr MessageKey<struct Request49, struct Respond70> OfflineResult{1010};
};
