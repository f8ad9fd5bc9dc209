#pragma once

#include "game/data/sync_special_key.h"
#include "game/player/move_samples.h"

class LocalPlayerController;

/// Usual samples are left out when they follow each other closely.
enum class Urgency { Usual, Kept, SentNow };

/// Tells the other devices what the hero of this one does.
class MoveReporter : public Component {
public:
    void RecordMoveSample(Urgency urgency = Urgency::Usual, std::string_view parts = "");
    void RecordAction(SyncSpecialKey key, Urgency urgency = Urgency::Kept, std::string_view parts = "");

    /// What it does for longer than a moment. Whoever has begun it ends it.
    SyncSpecialKey specialKey = SyncSpecialKey::None;

    /// Before each physics step of its life.
    void SendWhenDue();
    /// Nothing has been heard of it for as long as of somebody who rests.
    bool IsLate() const;
    void MarkMoveStart();
    /// What has not been sent yet is no longer true.
    void Clear();

private:
    void OnCreated() override;
    void FlushMoveSamples();

    Ref<LocalPlayerController> hero;
    MoveSamples samples;
    double lastSampleTime = 0, lastSampleSendTime = 0;
};
