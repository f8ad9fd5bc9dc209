#pragma once

#include "engine/time/routine.h"
#include "game/chat/chat_message.h"
#include "game/chat/i_chat_service.h"

ENUM(VoiceServiceState, Not_Initialize, Initializing, Initialized, Do_Login, Login_Done, Do_Logout,
     Logout_Done, Failed)

/// The one way to the chat service, for texts and voices, for the whole run. A conversation is named by its
/// channel, or by the id of the other player.
class VivoxManager : public Component {
public:
    static inline Ref<VivoxManager> Instance;

    // ---- The session, under the name of the current character

    Task<> Init();
    Task<> LoginAsync();
    /// Whether the service can be used now; waits for a login that is on its way.
    Task<bool> WaitForLoginAsync();
    Task<> LogoutAsync();

    // ---- Channels. What fails is logged.

    Task<> JoinChannelAsync(std::string name, ChatCapability capability, DateTime historyStart = {});
    Task<> LeaveChannelAsync(std::string name);
    bool IsInChannel(const std::string& name) const;  // or about to be

    // ---- Messages

    /// The id that it has got; none: there is no session to send it with. Throws when the service does not
    /// take it.
    Task<std::string> SendMessageAsync(bool directed, std::string target, std::string text);
    void AddLogEntry(const std::string& key, const Shared<ChatLogEntry>& entry);

    using LogCallback = Callback<std::string, ChatLog>;
    /// The whole log, with a first page at least; none when it cannot be had.
    Task<> GetMessagesAsync(std::string key, bool directed, LogCallback onMessages);
    /// Only the next older page.
    Task<> LoadMessageHistoryAsync(bool directed, std::string key, LogCallback onMessages);
    bool IsHistoryFullyLoaded(const std::string& key) const;
    static constexpr int HistoryPageSize = 10;
    /// Of a conversation at hand. Older ones can be had as history.
    static constexpr int MostMessages = 200;

    std::vector<std::string> unreadSenderIds;  // who wrote while the player did not look
    void MarkRead(const std::string& sender);
    std::map<std::string, std::string> drafts;  // what the player is writing, by conversation

    // ---- Voices

    /// Tells the player when he cannot.
    bool CanBeHeard() const;
    static bool HasMicPermission();
    /// Asks the player if need be. The callback hears whether he allows it.
    void EnsureMicPermission(Callback<bool> onAnswer);
    /// The callback hears whether the player allows it, and whether the microphone is muted now.
    void SetMicMuted(bool mute, Callback<bool, bool> onDone = {});
    void SetSpeakerMuted(bool mute);
    bool IsMicMuted = true;
    bool IsSpeakerMuted = true;
    void SetInputVolume(int volume) { service->SetInputVolume(volume); }  // -50 to 10; 0 leaves it as it is
    void SetOutputVolume(int volume) { service->SetOutputVolume(volume); }
    /// Opens the microphone for a while. The callback hears the share of the time that is left, then -1.
    void StartPushToTalk(Callback<float> onProgress);
    float pushToTalkRemaining = -1;  // seconds
    bool isGameSoundDucked = false;  // while somebody speaks
    const Ref<IChatService>& Service() const { return service; }

private:
    void OnCreated() override;
    void OnStarted() override;

    Routine StartRoutine();
    void OnCharacterSelected(int key, const std::string& json);
    Task<> ReloginAsync();
    void HookServiceEvents();
    void OnLoggedIn() { serviceState = VoiceServiceState::Login_Done; }
    void OnLoggedOut() { serviceState = VoiceServiceState::Logout_Done; }
    void OnChannelJoined(const std::string& name) { std::erase(joiningChannels, name); }
    void OnChannelLeft(const std::string& name);
    /// Ends the wait for a confirmation that does not come.
    void DropMarkLater(std::vector<std::string> VivoxManager::*marks, const std::string& name,
                       const char* tag);

    /// Waits until it can be read and written to. False: there is no session.
    Task<bool> EnterConversationAsync(bool directed, std::string key);
    Shared<ChatLogEntry> Read(const ServiceMessage& message) const;
    void OnChannelMessageReceived(const ServiceMessage& message);
    void OnDirectedMessageReceived(const ServiceMessage& message);
    ChatLog& LogOf(const std::string& key);
    /// A message can come live and once more with older ones. One of the player himself that seemed lost is
    /// confirmed by that.
    bool IsInLog(const std::string& key, const ChatLogEntry& message);
    /// At its old end. False: the log has it already.
    bool AddOlderEntry(const std::string& key, const Shared<ChatLogEntry>& entry);
    void MarkComplete(const std::string& key);
    void MarkUnread(const std::string& sender);
    Task<> CheckUnreadDirectMessagesAsync();

    Routine RequestMicPermissionRoutine(Callback<bool> onAnswer);
    Routine PushToTalkRoutine(Callback<float> onProgress);

    Ref<IChatService> service;
    VoiceServiceState serviceState = VoiceServiceState::Not_Initialize;
    std::vector<std::string> joiningChannels;
    std::vector<std::string> leavingChannels;
    // By conversation. Both bounds may be the first moment, which is none.
    std::map<std::string, DateTime> historyStartTimes;
    std::map<std::string, DateTime> historyEndTimes;
    std::map<std::string, ChatLog> channelLogs;
    std::vector<std::string> historyCompleteChannels;
};
