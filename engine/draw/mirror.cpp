/*
 * Keeps a list of the enabled mirrors and draws each as one quad with a picture of the reflected
 * scene. That picture has to be rendered from outside before Draw can show it: Reflect gives the
 * view, Picture the target.
 */
#include "engine/draw/mirror.h"

#include "engine/draw/quads.h"

COMPONENT(Mirror, size, color, sharpness)

namespace {
std::vector<Mirror*> all;
}

const std::vector<Mirror*>& Mirror::All() { return all; }

void Mirror::OnEnabled() {
    Renderer::OnEnabled();
    all.push_back(this);
}

void Mirror::OnDisabled() {
    Renderer::OnDisabled();
    std::erase(all, this);
}

bool Mirror::IsSeenBy(const View& view) const {
    const Vec3 up = object->Rotation() * Vec3{0, 1, 0}, scale = object->Scale();
    // Seen only from above its plane. The ball reaches the corners: 6 by 8 gives a radius of 5.
    return Dot(view.position - object->Position(), up) > 0 &&
           view.Sees(object->Position(), Length({size.x * scale.x, 0, size.y * scale.z}) / 2);
}

View Mirror::Reflect(const View& view) const {
    return view.Mirrored(object->Rotation() * Vec3{0, 1, 0}, object->Position());
}

RenderTarget& Mirror::Picture(Vec2 screen) {
    return FitTarget(picture_, screen.x * sharpness, screen.y * sharpness);
}

void Mirror::Draw(DrawList& list) {
    // There is nothing to show until Picture was called. Mirrored views leave mirrors out, so none
    // shows in another's picture.
    if (!picture_ || list.view.isMirrored || !IsSeenBy(list.view)) return;
    material_.switches = "MIRROR";
    material_.state = {.blend = Blend::Over, .hide = Hide::Nothing, .writesDepth = false};
    material_.queue = 15;  // over what lies in the water
    material_.Set("_MainTex", picture_->texture);
    material_.Set("_Color", color);
    const auto& [x, y, z, origin] = object->ToWorld();
    Quads::Set(list.AddQuads(material_, 1, origin), origin, x * (size.x / 2), z * (size.y / 2),
               Quads::ToBytes({}));
}
