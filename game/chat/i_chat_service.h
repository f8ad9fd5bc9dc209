#pragma once

#include "engine/time/task.h"
#include "game/data/social_records.h"

/// Somebody in a channel for voices.
class ChatParticipant {
public:
    std::string ChannelName;
    std::string PlayerId;
    std::string DisplayName;
    bool IsSelf = false;
    bool IsMuted = false;  // on this device
    bool SpeechDetected = false;

    Event<> speechDetected;
    Event<> audioEnergyChanged;
};

/// What carries texts and voices between players. A task that fails throws.
class IChatService {
public:
    // The session
    virtual Task<> Initialize() = 0;
    /// Raises loggedIn before it ends.
    virtual Task<> Login(std::string playerId, std::string displayName) = 0;
    virtual Task<> LeaveAllChannels() = 0;
    /// Raises loggedOut, also when nobody was logged in.
    virtual Task<> Logout() = 0;
    virtual bool IsLoggedIn() const = 0;
    Event<> loggedIn, loggedOut;

    // Channels
    virtual Task<> JoinChannel(std::string name, ChatCapability capability) = 0;
    virtual Task<> LeaveChannel(std::string name) = 0;
    virtual bool IsActive(const std::string& channel) const = 0;
    Event<std::string> channelJoined, channelLeft;

    // Texts. What the player sends to a channel comes back to him; what he sends to somebody does not,
    // unless it is not known whether it has arrived. They get an id.
    virtual Task<std::string> SendToChannel(std::string name, std::string text) = 0;
    virtual Task<std::string> SendToPlayer(std::string id, std::string text) = 0;
    virtual Task<std::vector<ServiceMessage>> GetHistory(HistoryRequest request) = 0;
    Event<ServiceMessage> channelMessageReceived, directedMessageReceived;
    /// Who has written to the player what he has not read yet, here or on another device.
    virtual Task<std::vector<std::string>> GetUnreadSenders() = 0;
    virtual Task<> MarkRead(std::string sender) = 0;

    // Voices
    virtual bool CanCarryVoices() const = 0;
    virtual void EnableEchoCancellation() = 0;
    virtual void SetVoiceDetection(int hangover, int noiseFloor, int sensitivity) = 0;
    virtual void MuteInput(bool mute) = 0;
    virtual void MuteOutput(bool mute) = 0;
    virtual void SetInputVolume(int volume) = 0;
    virtual void SetOutputVolume(int volume) = 0;
    virtual void MuteParticipant(const Shared<ChatParticipant>& participant, bool mute) = 0;
    Event<Shared<ChatParticipant>> participantAdded, participantRemoved;

protected:
    ~IChatService() = default;
};
