// The pictures on the graphics card.
#pragma once

#include <future>
#include <vector>

#include "engine/atlas.h"
#include "engine/picture.h"

namespace engine {

class PicturePages {
 public:
  // Takes the half-size set for small screens: it looks smoother there and loads faster.
  explicit PicturePages(Renderer& renderer);

  // Big pictures that other threads read before there is a renderer; by file.
  using Early = std::map<std::string, std::future<std::optional<Image>>>;
  static Early ReadEarly(const std::vector<std::string>& names, PixelSize window);
  void Take(Early early);

  struct Place {
    PagePart Part;  // on the page
    Rect Edges;     // of that part, from the picture's middle in world units
    Vec2 Size;      // of the whole picture
    engine::Margins Margins;
    int File = -1;  // the packed page that it lies on, or none
    // Of pictures that were made while the game runs: what is on the card, and when it was drawn last.
    uint32_t Version = 0, LastUse = 0;
  };
  // Where a picture lies; loads its page when it isn't there yet.
  const Place& Get(Picture picture);
  // A white point for what has no picture, so that it shares calls with pictures. No page as long as that one
  // isn't on the card.
  PagePart White() const;
  // Reads a big picture on another thread, for who knows that it will be drawn within some seconds.
  void ReadAhead(Picture picture);
  // Once a frame: brings the pages that many pictures share to the card ahead of their first use, one by one,
  // as soon as other threads have read them.
  void WarmUp();
  // Between frames: lets go of big pictures, and of those made while the game runs, that were not drawn for
  // some seconds.
  void Trim();
  // Lets go of all, to make it anew when it is drawn again.
  void Forget();
  // Pages that are on the card now.
  int LoadedPages() const;

 private:
  struct File {
    PackedPages::Page Page;
    Texture Pixels = Texture::None;
    uint32_t LastUse = 0;
    std::future<std::optional<Image>> Read{};  // on another thread
  };
  std::string PathOf(const File& file) const;
  void LoadFile(File& file);
  void Make(Picture picture, Place& place);
  void Drop(Place& place);
  bool IsUnused(uint32_t lastUse) const;

  Renderer& _renderer;
  std::string _set;
  std::vector<File> _files;
  std::vector<Place> _places;     // by the number of the picture
  size_t _white = 0;              // the number of the plain white one
  std::vector<size_t> _ownPages;  // the numbers of pictures with a page for themselves
  Atlas _made{1024};              // copies in other colours
  uint32_t _frame = 1;
};

}  // namespace engine
