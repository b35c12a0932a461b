// Draws every SVG below a folder and packs the results into pages: pack_pictures SVG-FOLDER OUT-FOLDER
//
// OUT-FOLDER gets two sets of the same pictures, `full` (128 pixels per world unit) and `half` (64). Each is
// a folder with QOI files, which are read with IMG_Load, and an index.txt. Its lines have fields separated by
// a space:
//
//   page NAME WIDTH HEIGHT     the pictures below are on NAME.qoi, which has this size in pixels
//   alone NAME WIDTH HEIGHT    the same for a single big picture, which is loaded when it is shown
//   NAME X Y W H  LEFT BOTTOM RIGHT TOP  WIDTH HEIGHT  [LEFT RIGHT TOP BOTTOM]
//
// The last line describes a picture: its place on the page in pixels; the edges of that place in world units,
// measured from the picture's centre with y pointing up (transparent edges are cut off); the size of the
// whole picture in world units; and for nine-slices, their margins in world units. Pictures that are visible
// together share pages: board_0, board_1 …, ui_0 …, places_0 …, loading_0 …
//
// Colours are premultiplied by alpha. Each picture is stretched to whole pixels. Its outermost pixels are
// repeated once around it, so that scaling shows neither a neighbour nor a transparent seam.
#include <librsvg/rsvg.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <optional>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <tuple>
#include <vector>

#include "qoi.h"

namespace fs = std::filesystem;

namespace {

constexpr double UnitsPerWorldUnit = 100;
constexpr int PageWidth = 2048, PageHeight = 4096;  // all current phones support this size
constexpr double MinAreaOfOwnPage = 300'000;        // in SVG units; bigger pictures get files of their own

struct Group {
  const char* Name;
  std::vector<std::string> Prefixes;
};

// A picture belongs to the first group with a matching prefix. Pictures that are visible together share
// pages, because each change of the page costs a draw call.
const std::vector<Group> Groups = {
    {"loading", {"loading/"}},
    // A level: the board and the panels around it.
    {"board",
     {"items/", "board/", "effects/", "characters/gorvin_peek", "ui/top_panel", "ui/bottom_panel",
      "ui/goal_panel", "ui/moves_panel", "ui/score_"}},
    // Pictures that only one dialog or one page of the map shows.
    {"places",
     {"backgrounds/",
      "ui/shop_",
      "ui/coins_",
      "ui/badge_",
      "ui/emblem_",
      "ui/avatar_",
      "ui/medal_",
      "ui/card_",
      "ui/cash",
      "ui/phone_",
      "ui/broom",
      "characters/win_",
      "characters/gorvin_cheering",
      "characters/gorvin_greeting",
      "characters/gorvin_thinking",
      "characters/dusko_cheering",
      "characters/dusko_greeting",
      "characters/dusko_thinking",
      "characters/pelto_cheering",
      "characters/pelto_greeting",
      "characters/pelto_thinking"}},
    // The map, and the parts that all dialogs share.
    {"ui", {""}},
};

// Backgrounds with a lower resolution. They are on shared pages, which are always loaded, because reading a
// file for them would delay the animation in which they appear.
struct SoftBackground {
  std::string_view Name;
  double ResolutionFactor;
};
constexpr SoftBackground SoftBackgrounds[] = {
    {"backgrounds/map_000", 0.5},      // looks distant
    {"loading/info_background", 0.25}  // only has faint shapes
};

// Pictures that dialogs show much larger than the rest of the game. Each gets a second version with twice the
// resolution, such as "items/bomb_large".
constexpr std::string_view PicturesShownLarge[] = {"items/bomb", "items/disco_ball",
                                                   "items/rocket_horizontal", "ui/heart"};

struct Margins {
  double Left = 0, Right = 0, Top = 0, Bottom = 0;
};

const SoftBackground* FindSoftBackground(std::string_view name) {
  const auto* found = std::ranges::find(SoftBackgrounds, name, &SoftBackground::Name);
  return found == std::end(SoftBackgrounds) ? nullptr : found;
}

struct Source {
  std::string Name, Svg;
  std::optional<Margins> NineSliceMargins;
  double ResolutionFactor = 1;
};

struct Picture {
  const Source* From = nullptr;
  double SvgWidth = 0, SvgHeight = 0;   // exact size in SVG units
  int FullWidth = 0, FullHeight = 0;    // the whole picture in pixels
  int Left = 0, Top = 0, W = 0, H = 0;  // the part that is left after trimming
  std::vector<Pixel> Pixels;            // of this part, row by row
  int X = 0, Y = 0;                     // its place on the page
};

std::string ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Reads the margins of a nine-slice from the comment at the top of the file: "nine-slice: 46 left and right,
// 48 top, 58 bottom" or "nine-slice: 70 on every side". Pictures that stretch only sideways say "110 left and
// right" or "100 left, 50 right".
std::optional<Margins> FindMargins(const std::string& svg) {
  static const std::regex sides(R"(nine-slice: (\d+) left and right, (\d+) top, (\d+) bottom)");
  static const std::regex all(R"(nine-slice: (\d+) on every side)");
  static const std::regex sideways(R"(stretche[sd][a-z ]*: (\d+) left(?: and right|, (\d+) right))");
  std::smatch found;
  if (std::regex_search(svg, found, sides)) {
    const double side = std::stod(found[1]);
    return Margins{side, side, std::stod(found[2]), std::stod(found[3])};
  }
  if (std::regex_search(svg, found, all)) {
    const double side = std::stod(found[1]);
    return Margins{side, side, side, side};
  }
  if (std::regex_search(svg, found, sideways)) {
    const double left = std::stod(found[1]);
    return Margins{left, found[2].matched ? std::stod(found[2]) : left, 0, 0};
  }
  if (svg.find("nine-slice:") != std::string::npos) throw std::runtime_error("invalid nine-slice margins");
  return std::nullopt;
}

std::vector<Source> ReadSources(const fs::path& folder) {
  std::vector<Source> sources;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".svg") continue;
    const std::string name = entry.path().lexically_relative(folder).replace_extension().generic_string();
    std::string svg = ReadFile(entry.path());
    const auto slices = FindMargins(svg);
    if (std::ranges::find(PicturesShownLarge, name) != std::end(PicturesShownLarge))
      sources.push_back({name + "_large", svg, slices, 2});
    const SoftBackground* soft = FindSoftBackground(name);
    sources.push_back({name, std::move(svg), slices, soft ? soft->ResolutionFactor : 1});
  }
  std::sort(sources.begin(), sources.end(), [](const Source& a, const Source& b) { return a.Name < b.Name; });
  return sources;
}

struct Unref {
  void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(cairo_t* cairo) const { cairo_destroy(cairo); }
};

[[noreturn]] void Fail(GError* error) {
  const std::string message = error ? error->message : "cannot be drawn";
  g_clear_error(&error);
  throw std::runtime_error(message);
}

// Draws the whole picture, stretched by less than a pixel so that it ends on whole pixels.
void Draw(Picture& picture, double pixelsPerUnit) {
  const std::string& svg = picture.From->Svg;
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, Unref> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
  if (!handle) Fail(error);
  gboolean hasWidth, hasHeight, hasBox;
  RsvgLength width, height;
  RsvgRectangle box;
  rsvg_handle_get_intrinsic_dimensions(handle.get(), &hasWidth, &width, &hasHeight, &height, &hasBox, &box);
  if (!hasBox || box.width <= 0 || box.height <= 0) throw std::runtime_error("has no viewBox");

  picture.SvgWidth = box.width;
  picture.SvgHeight = box.height;
  picture.W = picture.FullWidth = std::max(1, int(std::lround(box.width * pixelsPerUnit)));
  picture.H = picture.FullHeight = std::max(1, int(std::lround(box.height * pixelsPerUnit)));

  const std::unique_ptr<cairo_surface_t, Unref> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.W, picture.H));
  const std::unique_ptr<cairo_t, Unref> cairo(cairo_create(surface.get()));
  cairo_scale(cairo.get(), picture.W / box.width, picture.H / box.height);
  const RsvgRectangle whole{0, 0, box.width, box.height};
  if (!rsvg_handle_render_document(handle.get(), cairo.get(), &whole, &error)) Fail(error);

  cairo_surface_flush(surface.get());
  const unsigned char* data = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  picture.Pixels.reserve(size_t(picture.W) * picture.H);
  for (int y = 0; y < picture.H; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(data + size_t(y) * stride);
    for (int x = 0; x < picture.W; ++x)
      picture.Pixels.push_back(
          {uint8_t(row[x] >> 16), uint8_t(row[x] >> 8), uint8_t(row[x]), uint8_t(row[x] >> 24)});
  }
}

// Closes the faint transparent seams that the renderer leaves where shapes of a background meet.
void CloseSeams(Picture& picture) {
  constexpr int nearlyOpaque = 225;
  const auto& pixels = picture.Pixels;
  if (std::any_of(pixels.begin(), pixels.end(), [](Pixel p) { return p.A < nearlyOpaque; })) return;
  for (Pixel& p : picture.Pixels) {
    auto full = [&](int channel) { return uint8_t(std::min(255, (channel * 255 + p.A / 2) / p.A)); };
    p = {full(p.R), full(p.G), full(p.B), 255};
  }
}

// Cuts off transparent edges except for one pixel, which smooths the edge when the picture is scaled.
void Trim(Picture& picture) {
  int left = picture.W, right = 0, top = picture.H, bottom = 0;
  for (int y = 0; y < picture.H; ++y)
    for (int x = 0; x < picture.W; ++x) {
      if (picture.Pixels[size_t(y) * picture.W + x].A == 0) continue;
      left = std::min(left, x), right = std::max(right, x + 1);
      top = std::min(top, y), bottom = std::max(bottom, y + 1);
    }
  if (right == 0) left = right = top = bottom = 0;  // an empty picture keeps one transparent pixel
  left = std::max(left - 1, 0), right = std::min(right + 1, picture.W);
  top = std::max(top - 1, 0), bottom = std::min(bottom + 1, picture.H);

  std::vector<Pixel> kept;
  kept.reserve(size_t(right - left) * (bottom - top));
  for (int y = top; y < bottom; ++y) {
    const auto row = picture.Pixels.begin() + ptrdiff_t(y) * picture.W;
    kept.insert(kept.end(), row + left, row + right);
  }
  picture.Pixels = std::move(kept);
  picture.Left = left, picture.Top = top, picture.W = right - left, picture.H = bottom - top;
}

template <class Item, class Work>
void RunOnAllCores(std::vector<Item>& items, Work work) {
  std::atomic<size_t> next = 0;
  std::vector<std::thread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back([&] {
      for (size_t n; (n = next++) < items.size();) work(items[n]);
    });
  for (std::thread& thread : threads) thread.join();
}

std::vector<Picture> DrawAll(const std::vector<Source>& sources, double pixelsPerUnit) {
  std::vector<Picture> pictures(sources.size());
  for (size_t i = 0; i < sources.size(); ++i) pictures[i].From = &sources[i];
  std::atomic<bool> failed = false;
  RunOnAllCores(pictures, [&](Picture& picture) {
    try {
      Draw(picture, pixelsPerUnit * picture.From->ResolutionFactor);
      CloseSeams(picture);
      if (!picture.From->NineSliceMargins) Trim(picture);
    } catch (const std::exception& error) {
      std::cerr << picture.From->Name + ".svg: " + error.what() + "\n";
      failed = true;
    }
  });
  if (failed) throw std::runtime_error("some pictures could not be drawn");
  return pictures;
}

struct Page {
  std::string Name;
  bool IsSinglePicture = false;
  int W = 0, H = 0;
  std::vector<const Picture*> Pictures;
};

// Whether the picture gets a file of its own: if it is big, or if it is the window's icon, which is read
// before any page.
bool NeedsOwnPage(const Picture& picture) {
  if (FindSoftBackground(picture.From->Name)) return false;
  return picture.SvgWidth * picture.SvgHeight > MinAreaOfOwnPage || picture.From->Name == "loading/app_icon";
}

const Group& GroupOf(const Picture& picture) {
  return *std::find_if(Groups.begin(), Groups.end(), [&](const Group& group) {
    return std::any_of(group.Prefixes.begin(), group.Prefixes.end(),
                       [&](const std::string& prefix) { return picture.From->Name.starts_with(prefix); });
  });
}

struct Area {
  int X, Y, W, H;
  bool Contains(const Area& other) const {
    return X <= other.X && Y <= other.Y && X + W >= other.X + other.W && Y + H >= other.Y + other.H;
  }
};

// The free areas of a page: all the largest possible rectangles, which may overlap.
class FreeAreas {
 public:
  // Puts the picture into the highest free area that is large enough or, if there are several, into the
  // leftmost of these. Returns false if there is none.
  bool Place(Picture& picture) {
    const int w = picture.W + 2, h = picture.H + 2;
    const Area* best = nullptr;
    for (const Area& area : _areas)
      if (area.W >= w && area.H >= h && (!best || std::tie(area.Y, area.X) < std::tie(best->Y, best->X)))
        best = &area;
    if (!best) return false;
    picture.X = best->X + 1, picture.Y = best->Y + 1;
    Occupy({best->X, best->Y, w, h});
    return true;
  }

 private:
  // Splits each free area that overlaps the taken one into the parts beside, above and below it.
  void Occupy(const Area& taken) {
    const int right = taken.X + taken.W, bottom = taken.Y + taken.H;
    std::vector<Area> parts;
    std::erase_if(_areas, [&](const Area& r) {
      if (taken.X >= r.X + r.W || right <= r.X || taken.Y >= r.Y + r.H || bottom <= r.Y) return false;
      if (taken.X > r.X) parts.push_back({r.X, r.Y, taken.X - r.X, r.H});
      if (right < r.X + r.W) parts.push_back({right, r.Y, r.X + r.W - right, r.H});
      if (taken.Y > r.Y) parts.push_back({r.X, r.Y, r.W, taken.Y - r.Y});
      if (bottom < r.Y + r.H) parts.push_back({r.X, bottom, r.W, r.Y + r.H - bottom});
      return true;
    });
    for (const Area& part : parts) {
      if (std::any_of(_areas.begin(), _areas.end(), [&](const Area& r) { return r.Contains(part); }))
        continue;
      std::erase_if(_areas, [&](const Area& r) { return part.Contains(r); });
      _areas.push_back(part);
    }
  }

  std::vector<Area> _areas{{0, 0, PageWidth, PageHeight}};
};

// Distributes the pictures of a group over as many pages as they need, starting with the tallest.
void PlaceOnPages(const std::string& group, std::vector<Picture*> pictures, std::vector<Page>& pages) {
  std::stable_sort(pictures.begin(), pictures.end(), [](auto* a, auto* b) { return a->H > b->H; });
  for (int number = 0; !pictures.empty(); ++number) {
    FreeAreas freeAreas;
    Page page;
    page.Name = group + "_" + std::to_string(number);
    std::vector<Picture*> left;
    for (Picture* picture : pictures) {
      if (!freeAreas.Place(*picture)) {
        left.push_back(picture);
        continue;
      }
      page.W = std::max(page.W, picture->X + picture->W + 1);
      page.H = std::max(page.H, picture->Y + picture->H + 1);
      page.Pictures.push_back(picture);
    }
    if (page.Pictures.empty()) throw std::runtime_error(left.front()->From->Name + " is too big for a page");
    pages.push_back(std::move(page));
    pictures = std::move(left);
  }
}

std::vector<Page> Arrange(std::vector<Picture>& pictures) {
  std::vector<Page> pages;
  for (const Group& group : Groups) {
    std::vector<Picture*> members;
    for (Picture& picture : pictures)
      if (!NeedsOwnPage(picture) && &GroupOf(picture) == &group) members.push_back(&picture);
    PlaceOnPages(group.Name, members, pages);
  }
  for (Picture& picture : pictures)
    if (NeedsOwnPage(picture)) pages.push_back({picture.From->Name, true, picture.W, picture.H, {&picture}});
  return pages;
}

void WritePage(const Page& page, const fs::path& folder) {
  std::vector<Pixel> pixels(size_t(page.W) * page.H);
  for (const Picture* picture : page.Pictures) {
    const int border = page.IsSinglePicture ? 0 : 1;
    for (int y = -border; y < picture->H + border; ++y)
      for (int x = -border; x < picture->W + border; ++x) {
        const int fromX = std::clamp(x, 0, picture->W - 1), fromY = std::clamp(y, 0, picture->H - 1);
        pixels[size_t(picture->Y + y) * page.W + picture->X + x] =
            picture->Pixels[size_t(fromY) * picture->W + fromX];
      }
  }
  const auto bytes = EncodeQoi(pixels.data(), page.W, page.H);
  const fs::path path = folder / (page.Name + ".qoi");
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

std::string IndexLine(const Picture& picture) {
  const double worldWidth = picture.SvgWidth / UnitsPerWorldUnit,
               worldHeight = picture.SvgHeight / UnitsPerWorldUnit;
  auto atX = [&](int pixel) { return worldWidth * pixel / picture.FullWidth - worldWidth / 2; };
  auto atY = [&](int pixel) { return worldHeight / 2 - worldHeight * pixel / picture.FullHeight; };
  std::ostringstream line;
  line << picture.From->Name << ' ' << picture.X << ' ' << picture.Y << ' ' << picture.W << ' ' << picture.H
       << ' ' << atX(picture.Left) << ' ' << atY(picture.Top + picture.H) << ' '
       << atX(picture.Left + picture.W) << ' ' << atY(picture.Top) << ' ' << worldWidth << ' ' << worldHeight;
  if (const auto& margins = picture.From->NineSliceMargins)
    for (double side : {margins->Left, margins->Right, margins->Top, margins->Bottom})
      line << ' ' << side / UnitsPerWorldUnit;
  return line.str();
}

// Draws and packs all pictures at this resolution. Writes the index last: if it exists, all pages are
// complete.
void WriteSet(const std::vector<Source>& sources, double pixelsPerUnit, const fs::path& folder) {
  fs::remove_all(folder);
  fs::create_directories(folder);
  std::vector<Picture> pictures = DrawAll(sources, pixelsPerUnit);
  std::vector<Page> pages = Arrange(pictures);
  std::atomic<bool> failed = false;
  RunOnAllCores(pages, [&](const Page& page) {
    try {
      WritePage(page, folder);
    } catch (const std::exception& error) {
      std::cerr << std::string(error.what()) + "\n";
      failed = true;
    }
  });
  if (failed) throw std::runtime_error("some pages could not be written");

  std::ofstream index(folder / "index.txt");
  for (const Page& page : pages) {
    index << (page.IsSinglePicture ? "alone " : "page ") << page.Name << ' ' << page.W << ' ' << page.H
          << '\n';
    for (const Picture* picture : page.Pictures) index << IndexLine(*picture) << '\n';
  }
  if (!index.flush()) throw std::runtime_error("cannot write the index");
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: pack_pictures SVG-FOLDER OUT-FOLDER");
  const fs::path out = arguments[2];
  const std::vector<Source> sources = ReadSources(arguments[1]);
  WriteSet(sources, 1.28, out / "full");
  WriteSet(sources, 0.64, out / "half");
  return 0;
} catch (const std::exception& error) {
  std::cerr << "pack_pictures: " << error.what() << "\n";
  return 1;
}
