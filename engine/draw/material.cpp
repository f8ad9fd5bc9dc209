/*
 * Reads materials from text files and hands their values to shader programs. Load shares one
 * material for each address while someone holds it. Use picks the program for the shape and for
 * shadows, from a store that all materials share, and then fills each of its uniforms from the
 * material's own values or else from the globals. Whether shadows are looked for depends on the
 * current render quality, so the choice is made again at each Use.
 */
#include "engine/draw/material.h"

#include <map>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"
#include "engine/draw/render_quality.h"
#include "engine/log/log.h"

// What a file can say besides the values for the shader.
struct MaterialSettings {
    std::string shader = "surface.glsl";
    std::string switches;
    Blend blend{};
    Hide hide{};
    bool writesDepth = true;
    int queue = 0;
};
RECORD(MaterialSettings, shader, switches, blend, hide, writesDepth, queue)

namespace {

template <class T>
T Read(std::string_view text) {
    T value{};
    FromText(text, TypeOf<T>(), &value, nullptr);
    return value;
}

// The look of the text decides its type, and the order of the tests matters: an address may hold
// spaces, so the slash is looked for before the space. A texture's address therefore needs a
// slash.
void ReadValue(std::string_view name, std::string_view text, Material& material) {
    if (text.starts_with('#')) {
        material.Set(name, Read<Color>(text));
    } else if (text.find('/') != text.npos) {
        material.Set(name, Texture::Load(std::string(text)));
    } else if (text.find(' ') != text.npos) {
        material.Set(name, Read<Vec4>(text));
    } else {
        material.Set(name, Read<float>(text));
    }
}

void ReadMaterial(const std::string& address, Material& material) {
    const TextFile file(address);
    MaterialSettings settings;
    for (const auto& line : file.lines) {
        try {
            const auto [name, text] = SplitField(line.text);
            if (name.starts_with('_')) {
                ReadValue(name, text, material);
            } else {
                // Settings are collected apart and reach the material only after the last line. If
                // a line fails, the values for the shader read before it stay, but shader,
                // switches, state and queue keep their defaults.
                FieldFromText(name, text, MembersOf<MaterialSettings>(), &settings, nullptr);
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(Join(address, ":", std::to_string(line.number), ": ", error.what()));
        }
    }
    material.shader = settings.shader;
    material.switches = settings.switches;
    material.state = {.blend = settings.blend, .hide = settings.hide, .writesDepth = settings.writesDepth};
    material.queue = settings.queue;
}

// Materials with the same shader and switches share a program.
Program& ProgramFor(const std::string& shader, const std::string& switches) {
    // Programs are never removed from here, so the plain pointers that materials keep in programs_
    // stay valid.
    static std::map<std::string, std::unique_ptr<Program>> programs;
    auto& program = programs[Join(shader, " ", switches)];
    if (!program) program = std::make_unique<Program>(shader, switches);
    return *program;
}

}  // namespace

std::vector<Material::Value> Material::globals{{"_Color", {1, 1, 1, 1}, {}},
                                               {"_MainTex_ST", {1, 1, 0, 0}, {}}};

Shared<Material> Material::Load(const std::string& address) {
    static std::map<std::string, std::weak_ptr<Material>> loaded;
    // The folder belongs to the key, so another content folder does not find the old materials.
    // The reference stays valid even if reading adds further entries, as a map does not move them.
    auto& known = loaded[contentFolder + "/" + address];
    if (auto material = known.lock()) return material;
    const auto material = std::make_shared<Material>();
    try {
        ReadMaterial(address, *material);
    } catch (...) {
        LogException("reading a material");
        // A file that cannot be read still gives a usable material in magenta. It is remembered
        // like any other, so the error is not logged again while someone holds it.
        material->Set("_Color", Color{1, 0, 1, 1});
    }
    known = material;
    return material;
}

Material::Material(const Material& other) { *this = other; }

Material& Material::operator=(const Material& other) {
    shader = other.shader;
    switches = other.switches;
    state = other.state;
    queue = other.queue;
    values_ = other.values_;
    // The pointers belong to the old shader and switches; the next Use looks them up anew. The id
    // is not copied, so DrawList sorts the copy as a material of its own.
    programs_ = {};
    return *this;
}

int Material::NewId() {
    static int last = 0;
    return ++last;
}

namespace {

auto* FindIn(auto& values, Property property) {
    const auto found =
        std::ranges::find_if(values, [&](const auto& value) { return value.property == property; });
    return found == values.end() ? nullptr : &*found;
}

}  // namespace

const Material::Value* Material::Find(Property property) const { return FindIn(values_, property); }

// Finds the value or appends an empty one. The reference holds only until the next value is
// appended. Numbers and texture lie side by side, so setting one leaves the other alone.
Material::Value& Material::Own(std::vector<Value>& values, Property property) {
    if (auto* value = FindIn(values, property)) return *value;
    return values.emplace_back(Value{property, {}, {}});
}

void Material::Set(Property property, Vec4 value) { Own(values_, property).numbers = value; }
void Material::Set(Property property, Shared<Texture> texture) {
    Own(values_, property).texture = std::move(texture);
}

// Looks only at the material's own values: a property that is set just as a global gives an empty
// Vec4 here.
Vec4 Material::GetVec4(Property property) const {
    const auto* value = Find(property);
    return value ? value->numbers : Vec4();
}

Color Material::GetColor(Property property) const {
    const auto [r, g, b, a] = GetVec4(property);
    return {r, g, b, a};
}

Shared<Texture> Material::GetTexture(Property property) const {
    const auto* value = Find(property);
    return value ? value->texture : nullptr;
}

void Material::SetGlobal(Property property, float value) {
    // Filled into all four parts, so it does not matter which of them a shader reads.
    Own(globals, property).numbers = {value, value, value, value};
}

void Material::SetGlobal(Property property, Shared<Texture> texture) {
    Own(globals, property).texture = std::move(texture);
}

namespace {

// Some drivers would look for shadows even where there are none, so that needs a program of its own.
bool LooksForShadows(const std::string& switches) {
    const auto& quality = RenderQuality::current;
    const auto has = [&](std::string_view name) { return switches.find(name) != switches.npos; };
    // With LIT, only lightsPixels counts; otherwise GROUND or SHADE is needed and a shadow size
    // above 0. The names are found anywhere within the switches.
    return has("LIT") ? quality.lightsPixels : quality.shadowSize > 0 && (has("GROUND") || has("SHADE"));
}

}  // namespace

bool Material::Use(Shape shape, bool isShaded) {
    constexpr const char* shapes[] = {"",        " SKINNED",        " QUADS",
                                      " SHADED", " SKINNED SHADED", " QUADS SHADED"};
    // The texts follow the order of Shape, with the shadow forms three places later: a skinned
    // model, 1, becomes 4 with shadows.
    const auto index = static_cast<std::size_t>(shape) + (isShaded && LooksForShadows(switches) ? 3 : 0);
    auto& program = programs_[index];
    // Found once for each of the six forms and then kept, so shader and switches have to be set
    // before the first Use.
    if (!program) program = &ProgramFor(shader, switches + shapes[index]);
    if (!program->Use()) return false;
    // Every uniform is set each time, because other materials use the same program and would leave
    // their values behind. What is found nowhere becomes a white texture or an empty Vec4.
    for (const auto& uniform : program->Uniforms()) {
        const auto* value = Find(uniform.property);
        if (!value) value = FindIn(globals, uniform.property);
        if (uniform.unit >= 0) {
            (value && value->texture ? value->texture : Texture::White())->Bind(uniform.unit);
        } else {
            program->Set(uniform, value ? value->numbers : Vec4());
        }
    }
    return true;
}
