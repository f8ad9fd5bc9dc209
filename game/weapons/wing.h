#pragma once

#include "engine/sound/audio_source.h"
#include "game/weapons/character_item_in_gameplay.h"

class Wing : public CharacterItemInGameplay {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) override;

    // The flight of its player
    void PlayIdle() { Fly(rest); }
    void PlayFlyUp() { Fly(rising); }
    void PlayFlyForward();
    void PlayOnGround() { Fly(folded); }

    bool isHeadPoint = false;  // worn on the head

private:
    /// How its two halves beat.
    struct Beat {
        float spread;     // degrees to the back
        float angle;      // to each side of that
        float frequency;  // a second
    };
    static constexpr Beat rest{8, 4, 0.4f}, folded{35, 3, 0.3f}, rising{-5, 38, 3.2f}, gliding{-12, 9, 1.1f};

    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void Fly(const Beat& beat);
    void ShowFlyEffects(bool visible);
    float Twist() const;

    Ref<Object> leftHalf, rightHalf;
    std::vector<Ref<Object>> flyEffects;
    Ref<AudioSource> audioSource;
    Beat beat = rest;   // that it comes to
    Beat shown = rest;  // as it is now
    float phase = 0;
};
