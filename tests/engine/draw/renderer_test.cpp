#include "engine/animation/model_animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/picture_check.h"

namespace {

const std::string heroModel = "../tests/data/hero.glb";

class RendererTest : public DrawTest {
protected:
    RendererTest() {
        const auto eye = Object::Create("Eye");
        eye->SetLocalPosition({0, 1.3f, 3.5f});
        eye->SetLocalRotation(FromAngles({12, 180, 0}));
        camera = eye->Add<Camera>();
        camera->fieldOfView = 40;
        const auto light = Object::Create("Sun");
        light->SetLocalRotation(FromAngles({45, -140, 0}));
        light->Add<Sun>();
        light->Add<Sky>();
        ground = AddBox({0, -0.5f, 0}, {6, 1, 6}, {0.5f, 0.8f, 0.3f, 1});
    }

    Ref<MeshRenderer> AddBox(Vec3 middle, Vec3 size, Color color) {
        const auto box = Object::Create("Box")->Add<MeshRenderer>();
        box->mesh = std::make_shared<Mesh>(MeshData::Box(middle, size));
        const auto material = Share(Material(*box->Materials()[0]));
        material->Set("_Color", color);
        box->SetMaterial(material);
        return box;
    }

    Ref<SkinnedMeshRenderer> AddHero() {
        const auto hero = Object::Create("Hero");
        hero->SetActive(false);
        const auto animator = hero->Add<ModelAnimator>();
        animator->model = heroModel;
        animator->controller = "../tests/data/hero.animator";
        const auto renderer = hero->Add<SkinnedMeshRenderer>();
        renderer->mesh = Mesh::Load(heroModel);
        hero->SetActive(true);
        return renderer;
    }

    Picture Draw() {
        RunFrames(1, 0);
        return RenderTarget::ReadWindow();
    }

    Ref<Camera> camera;
    Ref<MeshRenderer> ground;
};

TEST_F(RendererTest, DrawsAnAnimatedHeroInTheSun) {
    AddHero();
    AddBox({-1, 0.4f, 0.3f}, {0.6f, 0.8f, 0.6f}, {0.9f, 0.3f, 0.2f, 1});
    ExpectPicture(Draw(), "hero");
    Window::LoseContext();
    ExpectPicture(Draw(), "hero");
}

}  // namespace
