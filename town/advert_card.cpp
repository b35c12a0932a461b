#include "town/advert_card.h"

#include "adverts/advertising_manager.h"
#include "engine/label.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "town/people.h"

namespace town {
namespace {

// Template of the card. It is placed far above all scenes and the loading screen, where only the card's own
// camera sees it.
constexpr const char* cardTemplate = R"({
  "name": "AdvertCard",
  "at": [0, 2000],
  "layer": "LoadingScreen",
  "order": 1000,
  "components": { "Camera": { "Layers": ["LoadingScreen"] } },
  "children": [
    { "sprite": { "picture": "ui/plain", "size": [30, 30], "color": "#F3DDB4" } },
    { "at": [0, 1.8], "sprite": { "picture": "characters/dusko_cheering" } },
    { "at": [0, -0.8], "sprite": { "picture": "ui/panel", "size": [4.9, 2.8] } },
    { "name": "Words", "at": [0, -0.8], "label": { "style": "Label", "width": 4, "lines": 3 } }
  ]
})";

}  // namespace

void AdvertCard::Update() {
  const bool isShown = game::AdvertisingManager::IsAdvertShown();
  if (isShown == bool(_card)) return;
  if (!isShown) return _card->Destroy();
  _card = engine::Template::FromText("AdvertCard", cardTemplate)->Instantiate();
  _card->SurviveSceneChange();
  _card->Find("Words")->Get<engine::Label>()->SetText(std::string(PhrasesIn(engine::Language()).Advert));
}

}  // namespace town
