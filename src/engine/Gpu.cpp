/*
 * Draws lists of triangles into textures and shows them, through OpenGL or, when OpenGL itself
 * runs on the processor, through the Painter where it can. Begin sets the target for Draw,
 * DrawAreas and Read. Textures reach the card when first used: Load brings in their pixels and
 * changes, Upload makes sure of OpenGL's copy, InMemory of the Painter's. With a Painter both
 * copies may exist, and two flags say which is out of date. Released textures wait in a list until
 * FreeUnused deletes them.
 */
#include "engine/Gpu.h"

#include <GLES3/gl3.h>
// It needs the one above.
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <span>
#include <stdexcept>
#include <utility>

#include "engine/App.h"
#include "engine/Log.h"

// What a texture is for the graphics card: numbers, which go back to the card that gave them.
struct GpuTexture {
  unsigned texture = 0, framebuffer = 0, stencil = 0;
  // For the Painter. What it doesn't know is drawn by OpenGL, which has a copy of its own.
  TexturePixels pixels;
  // The first is set when memory has changed, and Upload then hands it over; the second when
  // OpenGL has drawn, and InMemory then reads it back.
  bool isCopyOld = false, arePixelsOld = false;
};

namespace {

// Textures are handed over in a place where no shader looks.
constexpr int shaderUnits = 7, uploadUnit = 7;

// Of content. What is on the screen stays in any case, and may take more for a moment.
constexpr size_t mostTextureBytes = 88 << 20;

// The places 0 to 3 must match the calls of part in Gpu's constructor.
constexpr const char* vertexCode = R"(
layout(location = 0) in vec4 cornerPosition;
layout(location = 1) in vec2 cornerPixel;
layout(location = 2) in vec2 cornerPlace;
layout(location = 3) in vec4 cornerColor;
uniform sampler2D _MainTex;
uniform vec2 _MainTexOffset;
out vec2 uv;
out vec2 place;
out vec4 color;

void main() {
  // Textures hold their top row first.
  gl_Position = vec4(cornerPosition.x, -cornerPosition.y, cornerPosition.zw);
  uv = cornerPixel / vec2(textureSize(_MainTex, 0)) + _MainTexOffset;
  place = cornerPlace;
  color = cornerColor;
}
)";

// ProgramOf puts this before the code of each shader, which must define Paint().
constexpr const char* pixelCode = R"(
uniform sampler2D _MainTex;
uniform float _Time;
in vec2 uv;
in vec2 place;
in vec4 color;
out vec4 painted;

// Down to half its size a picture is drawn from all of its pixels: four share one on the screen, which
// is crisp at any place. A smaller copy would be blurred twice.
vec4 Sample(vec2 at) { return texture(_MainTex, at, -0.6); }
)";

// A failure is logged and the shader returned all the same, so the caller goes on.
unsigned Compile(unsigned kind, const std::string& code, std::string_view name) {
  const unsigned shader = glCreateShader(kind);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    char message[1000] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    LogError("The shader " + std::string(name) + " can't be used: " + message);
  }
  return shader;
}

void SetFilters(bool mipmaps) {
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  // One size is chosen, not a blend of two. With the -0.6 of Sample, a picture at half its size
  // asks for level 0.4 and gets the full one; at a quarter it asks for 1.4 and gets the half. A
  // texture without smaller sizes must not ask for them, or it can't be sampled.
  glTexParameteri(
      GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
}

// ---- What the bound texture holds

void StoreColors(std::span<const Pixels> sizes) {
  // The storage is fixed from here on, and each level is half of the one before, so the sizes must
  // come in that order, the full one first.
  glTexStorage2D(GL_TEXTURE_2D, sizes.size(), GL_RGBA8, sizes[0].width, sizes[0].height);
  for (size_t i = 0; i < sizes.size(); ++i) {
    glTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, sizes[i].width, sizes[i].height, GL_RGBA,
        GL_UNSIGNED_BYTE, sizes[i].bytes.data());
  }
  SetFilters(true);
}

void StoreEmptyMask(int width, int height) {
  // Without data the content would be undefined, and places not yet written could shine in.
  const std::vector<uint8_t> empty(size_t(width) * height);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, empty.data());
  for (const int part :
      {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
    // The one byte is read as all four parts: 128 gives about 0.5 for red, green, blue and alpha,
    // a half-covered white in premultiplied form.
    glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
  }
  SetFilters(false);
}

void AddFramebuffer(GpuTexture& made, int width, int height) {
  glGenRenderbuffers(1, &made.stencil);
  glBindRenderbuffer(GL_RENDERBUFFER, made.stencil);
  glGenFramebuffers(1, &made.framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, made.framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, made.texture, 0);
  // A stencil alone is four times smaller, but not every card takes one without a depth.
  for (const auto& [format, place] :
      {std::pair<unsigned, unsigned>(GL_STENCIL_INDEX8, GL_STENCIL_ATTACHMENT),
          std::pair<unsigned, unsigned>(GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT)}) {
    glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, made.stencil);
    // If the stencil alone isn't accepted, the next round gives the same renderbuffer the combined
    // format.
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) break;
  }
}

}  // namespace

// OpenGL must be ready on this thread before this runs.
Gpu::Gpu() : unused_(std::make_shared<std::vector<GpuTexture>>()), bound_(shaderUnits) {
  const char* version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  isDesktop_ = version && !std::string_view(version).starts_with("OpenGL ES");
  // This renderer works on the processor, where the Painter takes over the lists that it knows.
  if (Name().starts_with("llvmpipe")) painter_ = std::make_unique<Painter>();
  white_ = Texture::FromPixels(Pixels(1, 1, {1, 1, 1, 1}));
  default_ = Material::Of("Sprite");
  mask_ = Material::Of("Mask");

  glGenVertexArrays(1, &layout_);
  // The layout and both buffers stay bound for good. HandOver and DrawThrough rely on this and
  // just fill them.
  glBindVertexArray(layout_);
  glGenBuffers(1, &corners_);
  glGenBuffers(1, &indices_);
  glBindBuffer(GL_ARRAY_BUFFER, corners_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  using Corner = DrawList::Corner;
  const auto part = [](int index, int count, unsigned type, bool normalized, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(
        index, count, type, normalized, sizeof(Corner), reinterpret_cast<const void*>(offset));
  };
  part(0, 4, GL_FLOAT, false, offsetof(Corner, position));
  part(1, 2, GL_FLOAT, false, offsetof(Corner, pixel));
  part(2, 2, GL_FLOAT, false, offsetof(Corner, place));
  // Normalized: a byte of 255 arrives in the shader as 1.
  part(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Corner, color));

  glEnable(GL_BLEND);
  // Colours are premultiplied, so the source is added as it is.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Rows of masks aren't padded, while OpenGL would expect them to start at multiples of 4 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

Gpu::~Gpu() {
  FreeUnused();
  for (const auto& [shader, program] : programs_) glDeleteProgram(program.id);
  glDeleteBuffers(1, &corners_);
  glDeleteBuffers(1, &indices_);
  glDeleteVertexArrays(1, &layout_);
}

std::string Gpu::Name() const {
  const char* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return name ? name : "";
}

int Gpu::Version() const {
  GLint major = 0, minor = 0;
  glGetIntegerv(GL_MAJOR_VERSION, &major);
  glGetIntegerv(GL_MINOR_VERSION, &minor);
  // OpenGL 3.3 gives 33.
  return 10 * major + minor;
}

void Gpu::BeginFrame(std::vector<std::shared_ptr<Texture>> content) {
  drawCalls = triangles = 0;
  content_ = std::move(content);
}

void Gpu::EndFrame() {
  // What was read ahead is handed over a little at a time, so that nobody notices.
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::milliseconds(5);
  for (const auto& texture : content_) {
    // The time is checked before each texture, so the last one may run past the end.
    if (texture->IsFetched() && Clock::now() < end) Load(*texture);
  }
  // This may release the last hold on some textures, which puts them on the list that FreeUnused
  // empties next.
  content_.clear();
  FreeUnused();
}

// OpenGL unbinds a deleted texture and may give its number to a new one. If bound_ still held it,
// Bind would take the new texture for bound and skip the call.
void Gpu::FreeUnused() {
  for (const GpuTexture& old : *unused_) {
    glDeleteTextures(1, &old.texture);
    if (old.framebuffer) glDeleteFramebuffers(1, &old.framebuffer);
    if (old.stencil) glDeleteRenderbuffers(1, &old.stencil);
  }
  if (!unused_->empty()) std::ranges::fill(bound_, 0);  // numbers are used again
  unused_->clear();
}

// ---- Textures

// Those that were wanted the longest ago leave. What this frame shows stays in any case.
void Gpu::MakeRoom(size_t bytes) {
  const auto taken = [this](const Texture& texture) {
    // What OpenGL had to draw without a card lies in memory twice.
    const bool isCopied = painter_ && texture.gpu_ && texture.gpu_->texture;
    return texture.Bytes() * (isCopied ? 2 : 1);
  };
  // Adds what the content takes to what is wanted: with 80 MiB taken and 16 wanted, at least 8
  // must go to come down to 88.
  for (const auto& texture : content_) bytes += taken(*texture);
  auto byAge = content_;
  std::ranges::sort(byAge, {}, &Texture::WantedAt);
  for (const auto& texture : byAge) {
    // In order of age, the first texture wanted in this frame means that the rest are too.
    if (bytes <= mostTextureBytes || texture->WantedAt() == App::Current().realNow) break;
    bytes -= taken(*texture);
    texture->Unload();
  }
  // Unloading only lists the numbers; this gives the memory back before the caller creates
  // something new.
  FreeUnused();
}

GpuTexture& Gpu::Load(Texture& texture) {
  // Set first, so that MakeRoom, called further down, doesn't unload this very texture.
  texture.wantedAt_ = App::Current().realNow;
  // What another Gpu made is of no use here. It is let go and made anew.
  if (texture.gpuOwner_.lock() != unused_) texture.gpu_ = nullptr;
  if (!texture.gpu_) TakePixels(texture);
  GpuTexture& loaded = *texture.gpu_;
  // The changes are taken out of the texture, so each is applied once.
  for (const Texture::Change& change : std::exchange(texture.changes_, {})) {
    if (painter_) {
      for (int y = 0; y < change.height; ++y) {
        // In a mask 1024 wide, a change at x 10 and y 3 starts at byte 3 * 1024 + 10 = 3082.
        std::copy_n(&change.bytes[size_t(y) * change.width], change.width,
            &loaded.pixels.mask[size_t(change.y + y) * texture.width_ + change.x]);
      }
      loaded.isCopyOld = true;
    } else {
      glActiveTexture(GL_TEXTURE0 + uploadUnit);
      glBindTexture(GL_TEXTURE_2D, loaded.texture);
      glTexSubImage2D(GL_TEXTURE_2D, 0, change.x, change.y, change.width, change.height, GL_RED,
          GL_UNSIGNED_BYTE, change.bytes.data());
    }
  }
  return loaded;
}

void Gpu::TakePixels(Texture& texture) {
  TexturePixels pixels;
  if (texture.kind_ == Texture::Kind::Colors) {
    // The size of a picture is known only once its pixels are here.
    pixels = texture.TakePixels();
    texture.width_ = pixels.sizes[0].width;
    texture.height_ = pixels.sizes[0].height;
    MakeRoom(4 * size_t(texture.width_) * texture.height_);
  } else if (painter_ && texture.IsTarget()) {
    pixels.sizes.emplace_back(texture.width_, texture.height_);
  } else if (painter_) {
    pixels.mask.resize(size_t(texture.width_) * texture.height_);
    pixels.maskWidth = texture.width_;
  }
  texture.gpuOwner_ = unused_;
  // The deleter makes no OpenGL calls, it only lists the numbers for FreeUnused. Its weak pointer
  // lets a texture outlive the Gpu: then there is no list and nothing to hand in.
  texture.gpu_ = std::shared_ptr<GpuTexture>(
      new GpuTexture, [unused = std::weak_ptr(unused_)](GpuTexture* old) {
        old->pixels = {};
        if (const auto list = unused.lock()) list->push_back(*old);
        delete old;
      });
  texture.gpu_->pixels = std::move(pixels);
  // With a Painter this waits until Upload, as many textures may never need OpenGL.
  if (!painter_) Create(texture);
}

GpuTexture& Gpu::Upload(Texture& texture) {
  GpuTexture& loaded = Load(texture);
  // Happens with a Painter, when OpenGL needs the texture for the first time. Room is made for a
  // second copy beside the one in memory.
  if (!loaded.texture) {
    MakeRoom(texture.Bytes());
    Create(texture);
  }
  // Taking the flag back at once means one transfer, however many changes came before.
  if (std::exchange(loaded.isCopyOld, false)) {
    glActiveTexture(GL_TEXTURE0 + uploadUnit);
    glBindTexture(GL_TEXTURE_2D, loaded.texture);
    const bool isMask = texture.kind_ == Texture::Kind::Mask;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture.width_, texture.height_,
        isMask ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE,
        isMask ? loaded.pixels.mask.data() : loaded.pixels.sizes[0].bytes.data());
  }
  return loaded;
}

// For use with a Painter: without one, Create has emptied the pixels. It goes through Load, not
// Upload, so no OpenGL copy is made just for this.
TexturePixels& Gpu::InMemory(Texture& texture) {
  GpuTexture& loaded = Load(texture);
  if (std::exchange(loaded.arePixelsOld, false)) {
    glBindFramebuffer(GL_FRAMEBUFFER, loaded.framebuffer);
    glReadPixels(0, 0, texture.width_, texture.height_, GL_RGBA, GL_UNSIGNED_BYTE,
        loaded.pixels.sizes[0].bytes.data());
  }
  return loaded.pixels;
}

void Gpu::Create(Texture& texture) {
  GpuTexture& made = *texture.gpu_;
  glGenTextures(1, &made.texture);
  glActiveTexture(GL_TEXTURE0 + uploadUnit);
  glBindTexture(GL_TEXTURE_2D, made.texture);
  if (texture.IsTarget()) {
    // The processor's windows hold blue first: what does so too is shown by merely copying it.
    const unsigned order = painter_ && !isDesktop_ ? GL_BGRA_EXT : GL_RGBA;
    glTexImage2D(GL_TEXTURE_2D, 0, order, texture.width_, texture.height_, 0, order,
        GL_UNSIGNED_BYTE, nullptr);
    SetFilters(false);
  } else if (texture.kind_ == Texture::Kind::Mask) {
    StoreEmptyMask(texture.width_, texture.height_);
  } else {
    StoreColors(made.pixels.sizes);
  }
  // The card has them now. A Painter would still read them from memory.
  if (!painter_) made.pixels = {};
}

void Gpu::Bind(int unit, const std::shared_ptr<Texture>& texture) {
  // This comes before the comparison even for a bound texture: it applies waiting changes, and may
  // free textures and so reset bound_.
  const unsigned name = Upload(texture ? *texture : *white_).texture;
  if (bound_[unit] == name) return;
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, name);
  bound_[unit] = name;
}

// ---- Shaders

Gpu::Program& Gpu::ProgramOf(std::string_view name, int pass) {
  const Shader* shader = Shader::Find(name);
  // An unknown shader is drawn as a plain sprite.
  if (!shader) shader = Shader::Find("Sprite");
  Program& program = programs_[{shader, pass}];
  if (program.id) return program;

  const std::string head = isDesktop_ ? "#version 330 core\n"
                                      : "#version 300 es\nprecision highp float;\n"
                                        "precision highp int;\n";
  // PASS is a constant in the code, so each pass of a shader is a program of its own.
  const std::string code = head + "#define PASS " + std::to_string(pass) + "\n" + pixelCode +
                           std::string(shader->code) + "\nvoid main() { painted = Paint(); }\n";
  program.id = glCreateProgram();
  for (const auto& [kind, text] :
      {std::pair<unsigned, std::string>(GL_VERTEX_SHADER, head + vertexCode),
          std::pair<unsigned, std::string>(GL_FRAGMENT_SHADER, code)}) {
    const unsigned part = Compile(kind, text, shader->name);
    glAttachShader(program.id, part);
    // An attached shader is only marked here, and goes when its program is deleted.
    glDeleteShader(part);
  }
  glLinkProgram(program.id);
  // The numbers of the texture units below are set in the program in use. used_ must follow, or
  // Use would trust an old value.
  glUseProgram(program.id);
  used_ = &program;

  int count = 0, nextUnit = 1;
  glGetProgramiv(program.id, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    char name[100];
    int size = 0;
    Uniform uniform;
    glGetActiveUniform(program.id, i, sizeof name, nullptr, &size, &uniform.type, name);
    uniform.name = name;
    uniform.location = glGetUniformLocation(program.id, name);
    if (uniform.type == GL_SAMPLER_2D) {
      // Unit 0 is kept for the main texture, wherever it stands in the list; others take 1, 2 and
      // so on.
      uniform.unit = uniform.name == "_MainTex" ? 0 : nextUnit++;
      glUniform1i(uniform.location, uniform.unit);
    }
    program.uniforms.push_back(std::move(uniform));
  }
  // Units 1 to 6 are left for other textures. A seventh would take the unit for uploads.
  if (nextUnit > shaderUnits) {
    throw std::logic_error("The shader " + std::string(shader->name) + " has too many textures");
  }
  return program;
}

void Gpu::SetNumber(Uniform& uniform, Vec4 value) {
  // A program keeps its values between uses, so an equal one needs no call. The program must be in
  // use when this is called.
  if (uniform.value == value) return;
  uniform.value = value;
  switch (uniform.type) {
    case GL_FLOAT: glUniform1f(uniform.location, value.x); break;
    case GL_FLOAT_VEC2: glUniform2f(uniform.location, value.x, value.y); break;
    case GL_FLOAT_VEC3: glUniform3f(uniform.location, value.x, value.y, value.z); break;
    case GL_FLOAT_VEC4: glUniform4f(uniform.location, value.x, value.y, value.z, value.w); break;
  }
}

Gpu::Program& Gpu::Use(const Material* given, int pass, const std::shared_ptr<Texture>& main) {
  const Material& material = given ? *given : *default_;
  Program& program = ProgramOf(material.shader, pass);
  if (used_ != &program) glUseProgram(program.id);
  used_ = &program;

  const GlobalProperties& globals = App::State<GlobalProperties>();
  const auto find = [](const auto& map, const std::string& name) {
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
  };
  // The material comes before the globals.
  for (Uniform& uniform : program.uniforms) {
    const std::string& name = uniform.name;
    if (uniform.unit >= 0) {
      std::shared_ptr<Texture> texture = uniform.unit == 0 ? main : nullptr;
      if (const auto* picture = find(material.pictures, name); picture && *picture) {
        texture = (*picture)->texture;
      }
      // An entry here replaces the main texture and the picture, even when it is null; then a
      // global one may step in, and at last Bind takes the white one.
      if (const auto* own = find(material.textures, name)) texture = *own;
      const auto* global = find(globals.textures, name);
      if (!texture && global) texture = *global;
      Bind(uniform.unit, texture);
    } else if (name == "_Time") {
      SetNumber(uniform, Vec4(static_cast<float>(App::Current().now)));
    } else if (const float* number = find(material.floats, name)) {
      SetNumber(uniform, Vec4(*number));
    } else if (const Vec4* vector = find(material.vectors, name)) {
      SetNumber(uniform, *vector);
    } else if (const Color* color = find(material.colors, name)) {
      SetNumber(uniform, {color->r, color->g, color->b, color->a});
    } else if (name.ends_with("Offset") &&
               find(material.offsets, name.substr(0, name.size() - 6))) {
      // "_MainTexOffset" without its last 6 letters is "_MainTex", the name under which the offset
      // is kept.
      SetNumber(uniform, Vec4(material.TextureOffset(name.substr(0, name.size() - 6)), 0, 0));
    } else if (const float* global = find(globals.floats, name)) {
      SetNumber(uniform, Vec4(*global));
    } else {
      // Without this the program would still hold the value of the material drawn before.
      SetNumber(uniform, Vec4(0));
    }
  }
  return program;
}

template <class F>
void Gpu::ForPasses(const Material* material, F draw) {
  // A material may ask for one pass; otherwise all passes of its shader run in order. An unknown
  // shader has one, like the sprite that ProgramOf puts in its place.
  if (material && material->pass >= 0) return draw(material->pass);
  const Shader* shader = material ? Shader::Find(material->shader) : nullptr;
  for (int pass = 0; pass < (shader ? shader->passes : 1); ++pass) draw(pass);
}

// ---- Drawing

void Gpu::Begin(const std::shared_ptr<Texture>& target) { target_ = target; }

unsigned Gpu::FramebufferOf(Texture& target) {
  GpuTexture& uploaded = Upload(target);
  // Made when a texture is first drawn into, so those that are merely shown don't pay for a
  // stencil.
  if (!uploaded.framebuffer) AddFramebuffer(uploaded, target.Width(), target.Height());
  return uploaded.framebuffer;
}

void Gpu::BindTarget() {
  // Without a graphics card, each picture that is begun before the last one is done gets a memory
  // of its own, which keeps its textures long after they have left.
  if (painter_) glFinish();
  // FramebufferOf goes through Upload, so what the Painter has drawn into the target is there
  // before OpenGL adds to it.
  glBindFramebuffer(GL_FRAMEBUFFER, FramebufferOf(*target_));
  // What is drawn next exists only in OpenGL, until InMemory reads it back.
  target_->gpu_->arePixelsOld = bool(painter_);
  glViewport(0, 0, target_->Width(), target_->Height());
  glDisable(GL_SCISSOR_TEST);  // a failure may have left it on
}

// Left, top, right, bottom.
glm::ivec4 Gpu::ToPixels(Vec4 area) const {
  // Areas run from -1 to 1 with y upwards, pixels from the top row down. In a target of 200 by
  // 100, the area (-0.5, 0, 0.5, 1) gives 50, 0, 150, 50. Rounding goes outwards, so a pixel that
  // is partly covered counts.
  const Vec2 size(target_->Width(), target_->Height());
  return {glm::floor((Vec2(area.x, -area.w) + 1.0f) / 2.0f * size),
      glm::ceil((Vec2(area.z, -area.y) + 1.0f) / 2.0f * size)};
}

void Gpu::Draw(const DrawList& list) {
  if (list.Batches().empty()) return;  // without a card, all pixels would go to and fro for it
  if (Paint(list, {&everywhere, 1}, std::nullopt)) return;
  BindTarget();
  HandOver(list);
  DrawBatches(list, everywhere);
}

void Gpu::DrawAreas(const DrawList& list, std::span<const Vec4> areas, Color background) {
  if (Paint(list, areas, background)) return;
  BindTarget();
  HandOver(list);
  // The background must be premultiplied too: white with an alpha of 0.5 is cleared to 0.5 in all
  // four parts.
  const float alpha = background.a;
  glClearColor(background.r * alpha, background.g * alpha, background.b * alpha, alpha);
  glEnable(GL_SCISSOR_TEST);
  for (const Vec4& area : areas) {
    const glm::ivec4 place = ToPixels(area);
    // OpenGL counts from the first row, which is the top one in a target, so the places need no
    // turning over. Clearing keeps to this rectangle as well.
    glScissor(place.x, place.y, place.z - place.x, place.w - place.y);
    glClear(GL_COLOR_BUFFER_BIT);
    DrawBatches(list, area);
  }
  glDisable(GL_SCISSOR_TEST);
}

bool Gpu::Paint(const DrawList& list, std::span<const Vec4> areas, std::optional<Color> ground) {
  // On false nothing has been drawn yet, and the caller goes on with OpenGL.
  if (!painter_ || !Painter::Knows(list)) return false;
  // Starts the loading of all textures before InMemory asks for them one after another.
  FetchTextures(list);
  std::vector<const TexturePixels*> textures;
  for (const DrawList::Batch& batch : list.Batches()) textures.push_back(&InMemory(*batch.texture));
  std::vector<glm::ivec4> places;
  for (const Vec4& area : areas) places.push_back(ToPixels(area));
  // If OpenGL drew into the target before, InMemory fetches that first, so the Painter paints on
  // top of it.
  painter_->Paint(list, textures, places, ground, InMemory(*target_).sizes[0]);
  target_->gpu_->isCopyOld = true;
  drawCalls += textures.size();  // as many as a card would need
  return true;
}

void Gpu::FetchTextures(const DrawList& list) {
  for (const DrawList::Batch& batch : list.Batches()) {
    if (batch.texture) batch.texture->FetchSoon();  // all that is missing at the same time
  }
  for (const std::shared_ptr<Texture>& texture : list.HiddenTextures()) texture->FetchSoon();
}

void Gpu::HandOver(const DrawList& list) {
  FetchTextures(list);
  const auto corners = list.Corners();
  glBufferData(GL_ARRAY_BUFFER, corners.size_bytes(), corners.data(), GL_STREAM_DRAW);
  // The indices of all batches lie in one buffer, in the order of the list. DrawBatches counts
  // along to find them: after batches of 6 and 12, the third starts at 18.
  std::vector<uint32_t> indices;
  for (const DrawList::Batch& batch : list.Batches()) {
    indices.insert(indices.end(), batch.indices.begin(), batch.indices.end());
  }
  glBufferData(
      GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(uint32_t), indices.data(), GL_STREAM_DRAW);
}

void Gpu::DrawBatches(const DrawList& list, Vec4 area) {
  using Kind = DrawList::Batch::Kind;
  const auto isMask = [](const DrawList::Batch& batch) { return batch.kind != Kind::Draw; };
  if (std::ranges::any_of(list.Batches(), isMask)) {
    // Clearing obeys this mask, which an earlier mask may have left narrower.
    glStencilMask(0xFF);
    glClear(GL_STENCIL_BUFFER_BIT);
  }
  // A pixel more: what only touches the area shines into its edge.
  const Vec2 pixel = 2.0f / Vec2(target_->Width(), target_->Height());
  // The whole width is 2, so in a target 200 wide a pixel is 0.01.
  const Vec4 margin(-pixel, pixel);
  const auto isHere = [here = area + margin](const Vec4& other) {
    return here.x < other.z && other.x < here.z && here.y < other.w && other.y < here.w;
  };
  size_t start = 0;
  for (const DrawList::Batch& batch : list.Batches()) {
    // The start moves on before anything can be skipped, or later batches would draw the wrong
    // indices.
    const size_t first = std::exchange(start, start + batch.indices.size());
    if (batch.kind == Kind::ClearSpriteMasks) {
      // Clears the one bit of the sprites; the masks of widgets stay.
      glStencilMask(DrawList::spriteMaskBit);
      glClear(GL_STENCIL_BUFFER_BIT);
      continue;
    }
    if (batch.indices.empty()) continue;
    // Only pictures are left out by their place. Masks go on to DrawMask wherever they lie.
    if (!isMask(batch) && std::ranges::none_of(batch.areas, isHere)) continue;

    if (isMask(batch)) {
      DrawMask(batch, first);
    } else {
      DrawPictures(batch, first);
    }
  }
  glDisable(GL_STENCIL_TEST);
}

void Gpu::DrawTriangles(const DrawList::Batch& batch, size_t first) {
  // With an index buffer bound, the pointer is an offset in bytes: index 6 lies at 24.
  glDrawElements(GL_TRIANGLES, batch.indices.size(), GL_UNSIGNED_INT,
      reinterpret_cast<const void*>(first * sizeof(uint32_t)));
  ++drawCalls;
  triangles += batch.indices.size() / 3;
}

void Gpu::DrawPictures(const DrawList::Batch& batch, size_t first) {
  const DrawList::Stencil stencil = batch.stencil;
  if (stencil.mask) {
    glEnable(GL_STENCIL_TEST);
  } else {
    glDisable(GL_STENCIL_TEST);
  }
  // Shows a pixel where the bits under the mask equal the value. Pictures leave the stencil as it
  // is.
  glStencilFunc(GL_EQUAL, stencil.value, stencil.mask);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  ForPasses(batch.material, [&](int pass) {
    Use(batch.material, pass, batch.texture);
    DrawTriangles(batch, first);
  });
}

// Into the stencil alone, where the masks around it let it.
void Gpu::DrawMask(const DrawList::Batch& batch, size_t first) {
  glEnable(GL_STENCIL_TEST);
  glColorMask(false, false, false, false);
  if (batch.kind == DrawList::Batch::Kind::AddSpriteMask) {
    glStencilMask(DrawList::spriteMaskBit);
    // Sets the sprite bit wherever the shape is drawn, whatever the stencil held.
    glStencilFunc(GL_ALWAYS, DrawList::spriteMaskBit, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  } else {
    const bool enters = batch.kind == DrawList::Batch::Kind::EnterMask;
    glStencilMask(DrawList::widgetMaskBits);
    // The widget bits count how deep masks are nested. Entering at 1 raises to 2 only those pixels
    // that are already at 1, so an inner mask can't reach beyond its outer one; leaving lowers
    // them again.
    glStencilFunc(GL_EQUAL, batch.stencil.value, DrawList::widgetMaskBits);
    glStencilOp(GL_KEEP, GL_KEEP, enters ? GL_INCR : GL_DECR);
  }
  Use(mask_.get(), 0, batch.texture);
  DrawTriangles(batch, first);
  // Otherwise the pictures that follow would stay invisible.
  glColorMask(true, true, true, true);
}

void Gpu::DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
    const std::shared_ptr<Texture>& to) {
  Begin(to);
  BindTarget();
  const float width = from->Width(), height = from->Height();
  // Two triangles over the whole target. The lower corners take the picture's last row, since its
  // top row comes first. They overwrite the corners of the last list, which each drawing of a list
  // hands over anew.
  const DrawList::Corner corners[] = {
      {{-1, -1, 0, 1}, {0, height}, {0, 1}, 0xFFFFFFFF},
      {{1, -1, 0, 1}, {width, height}, {1, 1}, 0xFFFFFFFF},
      {{-1, 1, 0, 1}, {0, 0}, {0, 0}, 0xFFFFFFFF},
      {{1, 1, 0, 1}, {width, 0}, {1, 0}, 0xFFFFFFFF},
  };
  glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
  glDisable(GL_BLEND);  // the first pass replaces what was there
  ForPasses(&material, [&](int pass) {
    Use(&material, pass, from);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    ++drawCalls;
    // Further passes blend over the first, and later drawing finds blending on again.
    glEnable(GL_BLEND);
  });
}

void Gpu::Show(const std::shared_ptr<Texture>& target) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, FramebufferOf(*target));
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  const int width = target->Width(), height = target->Height();
  // A window counts rows from the bottom, a target from the top, so the destination is given
  // upside down: 0 goes to height.
  glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Pixels Gpu::Read() {
  Pixels pixels(target_->Width(), target_->Height());
  if (painter_) {
    // InMemory reads back first if OpenGL was the last to draw.
    pixels = InMemory(*target_).sizes[0];
  } else {
    BindTarget();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
  }
  // The fourth byte of each pixel is its alpha: the picture returned is opaque, whatever the
  // target held.
  for (size_t i = 3; i < pixels.bytes.size(); i += 4) pixels.bytes[i] = 255;
  return pixels;
}
