#pragma once

#include "engine/object/object.h"
#include "game/chat/i_chat_service.h"

/// The chat service of our own game server, which knows the player from the session. It carries texts and
/// tells who is in a channel for voices; the voices themselves have no way yet.
class GameServerChat : public Component, public IChatService {
public:
    Task<> Initialize() override;
    Task<> Login(std::string playerId, std::string displayName) override;
    Task<> LeaveAllChannels() override;
    Task<> Logout() override;
    bool IsLoggedIn() const override { return isLoggedIn; }

    Task<> JoinChannel(std::string name, ChatCapability capability) override;
    Task<> LeaveChannel(std::string name) override;
    bool IsActive(const std::string& channel) const override { return channels.contains(channel); }

    Task<std::string> SendToChannel(std::string name, std::string text) override;
    Task<std::string> SendToPlayer(std::string id, std::string text) override;
    Task<std::vector<ServiceMessage>> GetHistory(HistoryRequest request) override;
    Task<std::vector<std::string>> GetUnreadSenders() override;
    Task<> MarkRead(std::string sender) override;

    bool CanCarryVoices() const override { return false; }
    void EnableEchoCancellation() override {}
    void SetVoiceDetection(int, int, int) override {}
    void MuteInput(bool) override {}
    void MuteOutput(bool) override {}
    void SetInputVolume(int) override {}
    void SetOutputVolume(int) override {}
    void MuteParticipant(const Shared<ChatParticipant>& participant, bool mute) override {
        participant->IsMuted = mute;
    }

private:
    void OnStarted() override;

    void OnLogin(int key, const std::string& json);
    /// Joins the channels again and hears what was written while there was no connection.
    Task<> CatchUp(DateTime since);
    Task<bool> JoinAgain(std::string name, ChatCapability capability);
    void OnMessage(int key, const std::string& json);
    void Hear(const ServiceMessage& message);
    void OnParticipantChanged(int key, const std::string& json);
    void RemoveParticipants(const std::string& channel);

    std::string playerId;
    bool isLoggedIn = false;
    std::map<std::string, ChatCapability> channels;
    std::vector<Shared<ChatParticipant>> participants;
    DateTime lastHeard;  // by the server's clock
    bool isCatchingUp = false;
    std::vector<ServiceMessage> heldBack;  // until the older ones are there
};
