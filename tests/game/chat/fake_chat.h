/*
 * Plays the chat service inside the test process. Requests such as Login and JoinChannel are noted
 * in asked, answers come from public fields that a test fills in beforehand, and signals such as
 * loggedIn and channelJoined are raised from within the calls. JoinChannel is the one request that
 * takes a frame. A test sets fails, confirms or answersUnread ahead of the call they shall affect,
 * then compares asked with the requests it expects, in their order.
 */
#pragma once

#include "engine/object/object.h"
#include "game/chat/i_chat_service.h"

using Strings = std::vector<std::string>;

/// Notes what it is asked and keeps what it is told to say.
class FakeChat : public Component, public IChatService {
public:
    Task<> Initialize() override { co_return; }
    Task<> Login(std::string, std::string displayName) override {
        Note("login " + displayName);
        isLoggedIn = true;
        loggedIn();
        co_return;
    }
    Task<> LeaveAllChannels() override {
        channels.clear();
        co_return;
    }
    Task<> Logout() override {
        isLoggedIn = false;
        loggedOut();
        co_return;
    }
    bool IsLoggedIn() const override { return isLoggedIn; }
    Task<> JoinChannel(std::string name, ChatCapability) override {
        Note("join " + name);
        // The channel is listed a frame after the request, so a test can act while the join is
        // under way. The name is a copy because it is used again after this wait.
        co_await NextFrame();
        channels.push_back(name);
        // Without confirms the channel is listed, but whoever waits for the signal gets none.
        if (confirms) channelJoined(name);
    }
    Task<> LeaveChannel(std::string name) override {
        Note("leave " + name);
        std::erase(channels, name);
        channelLeft(name);
        co_return;
    }
    bool IsActive(const std::string& channel) const override {
        return std::ranges::count(channels, channel) > 0;
    }
    Task<std::string> SendToChannel(std::string name, std::string) override {
        Note("say " + name);
        co_return "said";
    }
    Task<std::string> SendToPlayer(std::string id, std::string) override {
        Note("write " + id);
        co_return "written";
    }
    Task<std::vector<ServiceMessage>> GetHistory(HistoryRequest request) override {
        Note("history");
        std::vector<ServiceMessage> page;
        for (const auto& message : history) {
            // A default End sets no limit. The comparison is strict, so a message written exactly
            // at End is not given again.
            if (request.End == DateTime() || message.Time < request.End) page.push_back(message);
        }
        // The oldest stand in front, so they are cut there: of 25 messages with a Count of 10, 15
        // go and the newest ten stay.
        const auto surplus = std::max<std::ptrdiff_t>(std::ssize(page) - request.Count, 0);
        page.erase(page.begin(), page.begin() + surplus);
        co_return page;
    }
    Task<Strings> GetUnreadSenders() override {
        if (!answersUnread) throw std::runtime_error("no");
        co_return unread;
    }
    Task<> MarkRead(std::string sender) override {
        Note("read " + sender);
        co_return;
    }
    bool CanCarryVoices() const override { return carriesVoices; }
    void EnableEchoCancellation() override {}
    void SetVoiceDetection(int, int, int) override {}
    void MuteInput(bool mute) override { isInputMuted = mute; }
    void MuteOutput(bool) override {}
    void SetInputVolume(int) override {}
    void SetOutputVolume(int) override {}
    void MuteParticipant(const Shared<ChatParticipant>&, bool) override {}

    void Note(const std::string& what) {
        // Throws before anything is noted, so a failing Login neither sets isLoggedIn nor raises
        // loggedIn.
        if (fails) throw std::runtime_error("no");
        asked.push_back(what);
    }
    Strings TakeAsked() { return std::exchange(asked, {}); }

    Strings asked, channels, unread;
    std::vector<ServiceMessage> history;  // the oldest first
    bool isLoggedIn = false, fails = false, confirms = true, carriesVoices = true, isInputMuted = true,
         answersUnread = true;
};
