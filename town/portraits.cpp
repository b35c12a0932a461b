#include "town/portraits.h"

#include <algorithm>
#include <future>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets.h"
#include "engine/packed_pictures.h"
#include "engine/per_run.h"
#include "shell/texture_extensions.h"

namespace town {
namespace {

constexpr int PortraitSize = 100;     // pixels
constexpr float PixelsPerUnit = 128;  // per world unit in the packed pictures

// Position of the face in a picture: its centre, measured from the centre of the picture, and its width, in
// world units.
constexpr struct FaceArea {
  const char* Picture;
  float X, Y, Width;
} faceAreas[] = {
    {"characters/gorvin_greeting", 0, 1, 3.2f},
    {"items/duck_1", 0, 0, 1.15f},
    {"characters/pelto_greeting", 0, 1, 3.2f},
    {"items/penguin", 0, 0.08f, 1},
    {"characters/dusko_greeting", 0, -0.2f, 3.2f},
    {"items/mole", 0, 0.04f, 1.05f},
    {"items/magic_hat_bunny", 0, 0.09f, 0.75f},
    {"items/pinata", 0, 0, 1.2f},
    {"items/bird", 0, 0, 1.15f},
    {"items/ufo_pilot", 0, 0.06f, 0.58f},
};
constexpr uint8_t backgroundColors[][3] = {{255, 220, 74},  {255, 141, 184}, {88, 189, 255}, {142, 220, 76},
                                           {191, 128, 247}, {255, 161, 75},  {111, 227, 211}};

// Cuts a face out of the page that contains its picture. If the area of the face extends beyond the picture,
// that part stays transparent.
engine::Image CropFace(const FaceArea& area, const engine::PackedPages::Entry& packed,
                       const engine::Image& page) {
  const int width = int(area.Width * PixelsPerUnit);
  const engine::PixelRect& place = packed.Area;
  const int left = int((area.X - area.Width / 2 - packed.Bounds.Min.x) * PixelsPerUnit),
            top = int((packed.Bounds.Max.y - area.Y - area.Width / 2) * PixelsPerUnit);
  engine::Image face(width, width);
  for (int y = std::max(0, -top); y < std::min(width, place.Height - top); ++y)
    for (int x = std::max(0, -left); x < std::min(width, place.Width - left); ++x)
      std::copy_n(page.At(place.X + left + x, place.Y + top + y), 4, face.At(x, y));
  game::TextureExtensions::ResizePro(face, PortraitSize, PortraitSize);
  return face;
}

// Cuts all faces out of the texture atlas. Its pages are big, so each is read only once.
std::vector<engine::Image> CropFaces() {
  std::vector<engine::Image> faces(std::size(faceAreas), engine::Image(PortraitSize, PortraitSize));
  const engine::PackedPages packed = engine::PackedPages::Read("full");
  std::map<int, std::optional<engine::Image>> pages;
  for (size_t i = 0; i < faces.size(); ++i) {
    const auto found =
        std::ranges::find(packed.Pictures, faceAreas[i].Picture, &engine::PackedPages::Entry::Name);
    if (found == packed.Pictures.end()) continue;
    const auto [page, isNew] = pages.try_emplace(found->Page);
    const std::string file = "pictures/full/" + packed.Pages[size_t(found->Page)].File + ".qoi";
    if (isNew) page->second = engine::Image::Load((engine::AssetsFolder() / file).string());
    if (page->second) faces[i] = CropFace(faceAreas[i], *found, *page->second);
  }
  return faces;
}

engine::PerRun<std::shared_future<std::vector<engine::Image>>> croppedFaces;

}  // namespace

void PreparePortraits() {
  if (!croppedFaces->valid()) croppedFaces = std::async(std::launch::async, CropFaces).share();
}

engine::Image PortraitOf(int64_t number) {
  PreparePortraits();
  engine::Image portrait = croppedFaces->get()[size_t(number) % std::size(faceAreas)];
  const uint8_t* background = backgroundColors[size_t(number) % std::size(backgroundColors)];
  for (size_t i = 0; i < portrait.Pixels.size(); i += 4) {
    uint8_t* pixel = &portrait.Pixels[i];
    for (int channel = 0; channel < 3; ++channel)
      pixel[channel] = uint8_t(pixel[channel] + background[channel] * (255 - pixel[3]) / 255);
    pixel[3] = 255;
  }
  return portrait;
}

}  // namespace town
