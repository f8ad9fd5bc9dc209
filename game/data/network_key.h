#pragma once

/// What a message is about. A request and its reply have the same key.
namespace NetworkKey {

// The account
inline constexpr int None = 0;
inline constexpr int DeviceSession = 1;
inline constexpr int LoginGuest = 2;  // the login types
inline constexpr int LoginGoogle = 3;
inline constexpr int LoginFacebook = 4;
inline constexpr int LoginGameCenter = 5;
inline constexpr int LoginApple = 52;
inline constexpr int Login = 6;
inline constexpr int Logout = 7;
inline constexpr int SessionTakenOver = 8;  // push
inline constexpr int LinkAccount = 18;
inline constexpr int ServerTime = 31;
inline constexpr int DeleteAccount = 37;

// Characters
inline constexpr int CreateCharacter = 9;
inline constexpr int SelectCharacter = 10;
inline constexpr int DeleteCharacter = 17;
inline constexpr int SkillLevel = 21;
inline constexpr int Penance = 35;
inline constexpr int AvatarList = 47;
inline constexpr int WearAvatar = 48;

// Items
inline constexpr int Inventory = 11;
inline constexpr int ItemDetail = 12;
inline constexpr int InventoryOrder = 13;
inline constexpr int DeleteItems = 14;
inline constexpr int RepairItems = 15;
inline constexpr int Equipment = 16;
inline constexpr int SharedItems = 20;
inline constexpr int GemSocket = 25;
inline constexpr int EnhanceNeeds = 26;
inline constexpr int EnhanceWeapon = 27;
inline constexpr int EnhanceRing = 28;
inline constexpr int CombineGems = 29;
inline constexpr int DeleteSharedItems = 49;
inline constexpr int CreateWeaponSkin = 57;
inline constexpr int EditWeaponSkin = 58;
inline constexpr int WearWeaponSkin = 59;
inline constexpr int TakeOffWeaponSkins = 60;
inline constexpr int ShareItems = 61;
inline constexpr int TakeBackItems = 62;
inline constexpr int SharedItemDetail = 63;

// Mail, gifts and rewards
inline constexpr int MailList = 19;
inline constexpr int ReadMail = 22;
inline constexpr int DeleteMail = 23;
inline constexpr int MailAttachments = 24;
inline constexpr int ResultReward = 30;
inline constexpr int StarPoints = 33;
inline constexpr int StarReward = 34;
inline constexpr int GiftCode = 36;
inline constexpr int DailyLogin = 64;
inline constexpr int DailyLoginReward = 65;
inline constexpr int DailyQuests = 71;
inline constexpr int QuestReward = 72;
inline constexpr int NewQuest = 73;

// Friends
inline constexpr int FriendService = 38;
inline constexpr int FriendList = 39;
inline constexpr int FriendSearch = 40;
inline constexpr int AnswerFriend = 41;
inline constexpr int FriendsById = 45;

// The friends service
inline constexpr int Relationships = 400;
inline constexpr int AddFriend = 401;
inline constexpr int RemoveRelationship = 402;
inline constexpr int SetPresence = 403;
// pushes
inline constexpr int RelationshipAdded = 404;
inline constexpr int RelationshipRemoved = 405;
inline constexpr int PresenceChanged = 406;

// The chat service
inline constexpr int JoinChannel = 420;
inline constexpr int LeaveChannel = 421;
inline constexpr int SendMessage = 422;
inline constexpr int ChatHistory = 423;
// pushes
inline constexpr int MessageReceived = 424;
inline constexpr int ParticipantChanged = 425;

// The shop
inline constexpr int ShopList = 42;
inline constexpr int Purchase = 43;
inline constexpr int BoxContents = 46;

// Rankings and the race
inline constexpr int RankingConfig = 74;
inline constexpr int PreviousRanks = 75;
inline constexpr int RankingResult = 76;
inline constexpr int RankingResultSeen = 77;
inline constexpr int RankingList = 78;
inline constexpr int RaceConfig = 79;
inline constexpr int RaceResult = 80;
inline constexpr int RaceResultSeen = 81;
inline constexpr int RaceStandings = 82;
inline constexpr int JoinRace = 83;

// The room
inline constexpr int StopMatching = 32;
inline constexpr int AutoMatch = 100;
inline constexpr int ChangeTeam = 101;
inline constexpr int Ready = 102;
inline constexpr int StartMatch = 103;
inline constexpr int LeaveRoom = 104;
inline constexpr int PlayerInfo = 111;
inline constexpr int EnterRoom = 121;
inline constexpr int CreateRoom = 126;
inline constexpr int InviteFriend = 127;
inline constexpr int JoinRoom = 128;
inline constexpr int RoomList = 129;
inline constexpr int RoomSettings = 130;
inline constexpr int KickPlayer = 131;
inline constexpr int ChangeHost = 132;
inline constexpr int CloseMatch = 133;
// pushes
inline constexpr int Room = 151;
inline constexpr int PlayerJoined = 152;
inline constexpr int MatchCountdown = 153;
inline constexpr int MatchTime = 154;
inline constexpr int TeamChanged = 155;
inline constexpr int ReadyChanged = 156;
inline constexpr int MatchFound = 161;
inline constexpr int PlayerLeft = 173;
inline constexpr int MatchCancelled = 183;
inline constexpr int RoomInvitation = 184;
inline constexpr int RoomSettingsChanged = 185;
inline constexpr int HostChanged = 186;

// The match
inline constexpr int MoveSamples = 105;
inline constexpr int Fire = 106;
inline constexpr int BulletHitObstacle = 107;
inline constexpr int SwitchWeapon = 108;
inline constexpr int ReloadWeapon = 109;
inline constexpr int HitPlayer = 110;
inline constexpr int UseSkill = 112;
inline constexpr int PlaceMachineHeal = 113;
inline constexpr int AskMachineHeal = 114;
inline constexpr int HitMachineHeal = 115;
inline constexpr int Fall = 116;
inline constexpr int UseItem = 117;
inline constexpr int AssistOrRevenge = 118;
inline constexpr int SpawnInfo = 120;
inline constexpr int PlaceSnare = 122;
inline constexpr int RemoveSnare = 123;
inline constexpr int PlayerIdle = 125;
// pushes
inline constexpr int MatchResult = 157;
inline constexpr int OtherPlayerMoved = 158;
inline constexpr int OtherBulletHitObstacle = 159;
inline constexpr int LocalPlayerDied = 160;
inline constexpr int PlayerHit = 163;
inline constexpr int PlayerSpawned = 164;
inline constexpr int HealSkill = 165;
inline constexpr int ShockWave = 166;
inline constexpr int MachineHealed = 167;
inline constexpr int MachineHealHit = 168;
inline constexpr int Buff = 169;
inline constexpr int MachineHealPlaced = 170;
inline constexpr int PlayerFell = 171;
inline constexpr int ItemHealed = 172;
inline constexpr int OtherItemHealed = 174;
inline constexpr int MatchNotice = 175;
inline constexpr int ShieldBuff = 176;
inline constexpr int GallopBuff = 177;
inline constexpr int TenacityBuff = 178;
inline constexpr int PoisonDebuff = 179;
inline constexpr int SnareRemoved = 180;
inline constexpr int SnarePlaced = 182;
inline constexpr int ContentionScore = 201;
inline constexpr int ContentionCapture = 202;
inline constexpr int ContentionNotice = 203;
inline constexpr int OccupyScore = 301;
inline constexpr int OccupyFlags = 302;
inline constexpr int OccupyScorers = 303;
inline constexpr int OccupyNotice = 304;

// What the host tells for a bot; 1002, 1005, 1008 and 1009 are taken too
inline constexpr int BotMoved = 1000;
inline constexpr int BotHitPlayer = 1001;
inline constexpr int BotShockWave = 1003;
inline constexpr int BotSpawned = 1004;
inline constexpr int BotAsksMachineHeal = 1006;

inline constexpr int OfflineResult = 1010;

}  // namespace NetworkKey
