#include "engine/packed_pictures.h"

#include "engine/assets.h"
#include "engine/format.h"
#include "engine/guard.h"

namespace engine {
namespace {

// Splits text into words, three times as fast as standard streams. Speed matters here, because the splash
// picture can't be shown until the index has been read.
class WordReader {
 public:
  explicit WordReader(std::string_view text) : _rest(text) {}
  // Returns the text up to the next `end`, or the rest if there is none; empty if nothing is left.
  std::string_view Next(char end = ' ') {
    const size_t length = std::min(_rest.find(end), _rest.size());
    const std::string_view word = _rest.substr(0, length);
    _rest.remove_prefix(std::min(length + 1, _rest.size()));
    return word;
  }
  bool AtEnd() const { return _rest.empty(); }
  // Reads several numbers. Returns false if one of them is invalid.
  template <class... Numbers>
  bool Read(Numbers&... numbers) {
    return (ReadOne(numbers) && ...);
  }

 private:
  template <class Number>
  bool ReadOne(Number& number) {
    const auto read = ToNumber<Number>(Next());
    number = read.value_or(number);
    return read.has_value();
  }
  std::string_view _rest;
};

// Reads a line with the words "page" or "alone", a file name, and the size of that page.
bool ReadPage(WordReader& line, bool isStandalone, PackedPages& packed) {
  PackedPages::Page& page = packed.Pages.emplace_back();
  page.IsStandalone = isStandalone;
  page.File = line.Next();
  return line.Read(page.Size.Width, page.Size.Height);
}

// Reads a line with a picture on the last page so far: its name, its place there, its edges and size in the
// world, and the margins if it is a nine-slice.
bool ReadPicture(WordReader& line, std::string name, PackedPages& packed) {
  if (packed.Pages.empty()) return false;
  PackedPages::Entry& entry = packed.Pictures.emplace_back();
  entry.Name = std::move(name);
  entry.Page = int(packed.Pages.size()) - 1;
  PixelRect& area = entry.Area;
  Rect& edges = entry.Bounds;
  Margins& margins = entry.Margins;
  return line.Read(area.X, area.Y, area.Width, area.Height, edges.Min.x, edges.Min.y, edges.Max.x,
                   edges.Max.y, entry.Size.x, entry.Size.y) &&
         (line.AtEnd() || line.Read(margins.Left, margins.Right, margins.Top, margins.Bottom));
}

}  // namespace

PackedPages PackedPages::Read(const std::string& set) {
  PackedPages packed;
  const auto index = ReadAsset("pictures/" + set + "/index.txt");
  if (!index) {
    ReportFailure("Pictures", "the packed pictures are missing: " + set);
    return packed;
  }
  for (WordReader lines(*index); !lines.AtEnd();) {
    const std::string_view line = lines.Next('\n');
    WordReader words(line);
    std::string name(words.Next());
    const bool isPage = name == "page" || name == "alone";
    const bool isValid =
        isPage ? ReadPage(words, name == "alone", packed) : ReadPicture(words, std::move(name), packed);
    if (!isValid) ReportFailure("Pictures", "invalid line in the index: " + std::string(line));
  }
  return packed;
}

}  // namespace engine
