#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/DrawList.h"
#include "engine/Material.h"
#include "engine/Painter.h"

// The graphics card of one window, through OpenGL ES 3. It draws lists and textures; what is drawn
// when is the Renderer's business. Where there is no card, the Painter draws all that it knows.
class Gpu {
 public:
  Gpu();
  ~Gpu();

  void BeginFrame(std::vector<std::shared_ptr<Texture>> content);  // textures that may come and go
  void EndFrame();

  void Begin(const std::shared_ptr<Texture>& target);  // the next calls draw into it
  // Over what is there, or in these areas alone and over this colour.
  void Draw(const DrawList& list);
  void DrawAreas(const DrawList& list, std::span<const Vec4> areas, Color background);
  void DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
      const std::shared_ptr<Texture>& to);
  void Show(const std::shared_ptr<Texture>& target);  // in the window, which is as large
  Pixels Read();                                      // of what has been drawn into

  std::string Name() const;  // as its maker calls it
  int Version() const;       // 32: it understands OpenGL ES 3.2

  int drawCalls = 0, triangles = 0;

 private:
  struct Uniform {
    std::string name;
    unsigned type = 0;
    int location = -1, unit = -1;
    Vec4 value{0};  // as it was last set
  };
  struct Program {
    unsigned id = 0;
    std::vector<Uniform> uniforms;
  };

  Program& ProgramOf(std::string_view shader, int pass);
  Program& Use(const Material* material, int pass, const std::shared_ptr<Texture>& main);
  void SetNumber(Uniform& uniform, Vec4 value);
  void Bind(int unit, const std::shared_ptr<Texture>& texture);
  // What a texture holds by now: on the card, or in memory for the Painter.
  GpuTexture& Load(Texture& texture);
  GpuTexture& Upload(Texture& texture);       // for OpenGL in any case
  TexturePixels& InMemory(Texture& texture);  // for the Painter, also what OpenGL has drawn
  void TakePixels(Texture& texture);
  void Create(Texture& texture);
  void MakeRoom(size_t bytes);
  void FreeUnused();
  unsigned FramebufferOf(Texture& target);
  void BindTarget();
  glm::ivec4 ToPixels(Vec4 area) const;
  bool Paint(const DrawList& list, std::span<const Vec4> areas, std::optional<Color> ground);
  void FetchTextures(const DrawList& list);
  void HandOver(const DrawList& list);
  void DrawBatches(const DrawList& list, Vec4 area);
  // `first` is the batch's place among all indices that were handed over.
  void DrawTriangles(const DrawList::Batch& batch, size_t first);
  void DrawPictures(const DrawList::Batch& batch, size_t first);
  void DrawMask(const DrawList::Batch& batch, size_t first);
  template <class F>
  void ForPasses(const Material* material, F draw);

  std::map<std::pair<const Shader*, int>, Program> programs_;
  std::vector<std::shared_ptr<Texture>> content_;
  std::shared_ptr<std::vector<GpuTexture>> unused_;  // to be deleted
  std::vector<unsigned> bound_;                      // textures, by unit
  std::shared_ptr<Texture> white_;                   // for textures that nobody has set
  std::unique_ptr<Material> default_, mask_;
  const Program* used_ = nullptr;
  unsigned corners_ = 0, indices_ = 0, layout_ = 0;
  bool isDesktop_ = false;
  std::unique_ptr<Painter> painter_;  // if there is no graphics card
  std::shared_ptr<Texture> target_;
};
