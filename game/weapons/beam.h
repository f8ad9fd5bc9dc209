#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/draw/particle_system.h"
#include "engine/sound/audio_source.h"

/// Flickers on, holds for a while with its picture running along it, goes dark and begins again. It shows the
/// mesh of its child "Beam", whose x and z scale is its width; a sound on its own object plays along.
class Beam : public Component {
public:
    float startOffset = 0;
    float restartDelay = 2;
    float beamDuration = 3;  // below 0: always on
    float scrollSpeed = 2;
    float scrollX = 0;
    float scrollY = 1;
    std::vector<Ref<ParticleSystem>> particles;  // fly while it is seen

private:
    void OnStarted() override;
    void Update() override;

    void Show(float width);
    void Hide();
    void SetParticlesEmitting(bool isOn);
    void ScrollTexture();

    float timer = 2;
    Vec3 baseScale;
    Ref<MeshRenderer> beam;
    Shared<Material> material;  // its own
};
