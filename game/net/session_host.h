#pragma once

#include "game/data/sign_in_records.h"

using MailListReply = struct Respond7;
using MailAttachmentsReply = struct Respond9;
using OfflineResultReply = struct Respond70;

/// What the session wants to know of the program around it, and leaves to it: which screens there are, and
/// what a match is.
class SessionHost {
public:
    /// There is always one, game/startup/session_host.cpp has it.
    static inline SessionHost* Instance = nullptr;

    // ---- Who plays

    struct Identity {
        std::string playerId, facebookId, name;
    };
    virtual Identity GetIdentity() const = 0;
    virtual void OnLogin(const LoginReply& login) = 0;
    virtual void OnLogout() = 0;
    virtual void SetPresence(bool isOnline) = 0;

    // ---- The loss of the connection

    virtual void OnConnecting() = 0;
    /// Ends the session; the player can only sign in anew.
    virtual void ShowLoss() = 0;
    virtual bool IsLossShown() const = 0;
    virtual void OfferReconnect() = 0;
    virtual bool IsReconnecting() const = 0;
    virtual bool IsSigningIn() const = 0;

    // ---- The match

    virtual bool IsInMatch() const = 0;
    virtual bool IsMatchOver() const = 0;
    virtual void StopMatch() = 0;
    virtual void ShowMatchCancelled() = 0;
    /// What the server pays for an offline match, when its result may have been shown already.
    virtual void TakeLateReward(const OfflineResultReply& reward) = 0;

    // ---- The mailbox

    virtual void TakeMailList(const MailListReply& reply) = 0;
    virtual void TakeMailGifts(const MailAttachmentsReply& reply) = 0;
};
