/*
 * Runs a beam from one timer, whose value picks the phase: dark, short flashes at 0.3 and 0.7 of
 * the width, full width, dark again. Update advances the timer and calls Show or Hide, which
 * switch the mesh and the particles together. Without a child mesh, OnStarted logs an error and
 * disables the component.
 */
#include "game/weapons/beam.h"

#include "engine/log/log.h"
#include "engine/time/time.h"

COMPONENT(Beam, startOffset, restartDelay, beamDuration, scrollSpeed, scrollX, scrollY, particles)

void Beam::OnStarted() {
    timer -= startOffset;
    SetParticlesEmitting(false);
    const auto child = object->Find("Beam");
    beam = child ? child->Get<MeshRenderer>() : nullptr;
    if (beam) {
        baseScale = child->LocalScale();
    } else {
        LogError(object->Path() + " has no child \"Beam\" with a mesh");
        SetEnabled(false);
    }
}

void Beam::Update() {
    if (!beam) return;
    if (timer > 2) ScrollTexture();
    if (beamDuration < 0) {
        // Above 2, so that the picture keeps scrolling in the next frame although the timer stands
        // still.
        timer = 2.35f;
        return Show(1);
    }
    timer += Time::Delta();
    const auto sound = object->Get<AudioSource>();
    if (timer > 1.9f && timer < 2) {
        Show(0.3f);
        if (sound) sound->Play();
    } else if (timer < 2.1f) {
        // The wait before the first flash lands here too, as does a timer below 0.
        Hide();
    } else if (timer < 2.2f) {
        Show(0.7f);
    } else if (timer < 2.3f) {
        Hide();
    } else if (timer < 2.4f) {
        Show(1);
    } else if (timer > 2.4f + beamDuration) {
        Hide();
        if (sound) sound->Stop();
        // The default delay of 2 sets the timer to 0, so the first flash comes after 1.9 seconds.
        timer = 2 - restartDelay;
    }
}

void Beam::Show(float width) {
    const float side = width * baseScale.x;
    beam->object->SetLocalScale({side, beam->object->LocalScale().y, side});
    beam->object->SetActive(true);
    SetParticlesEmitting(true);
}

void Beam::Hide() {
    beam->object->SetActive(false);
    SetParticlesEmitting(false);
}

void Beam::SetParticlesEmitting(bool isOn) {
    for (const auto& each : particles) {
        if (each) each->isEmitting = isOn;
    }
}

void Beam::ScrollTexture() {
    static const Property place = "_MainTex_ST";
    if (!material) {
        // A copy, or scrolling would also move the picture of other meshes with this material.
        material = Share(Material(*beam->Materials().at(0)));
        if (!material->Has(place)) material->Set(place, Vec4{1, 1, 0, 0});
        beam->SetMaterial(material);
    }
    Vec4 now = material->GetVec4(place);
    const float step = scrollSpeed * Time::Delta();
    now.z = std::fmod(now.z + step * scrollX, 1.f);
    now.w = std::fmod(now.w + step * scrollY, 1.f);
    material->Set(place, now);
}
