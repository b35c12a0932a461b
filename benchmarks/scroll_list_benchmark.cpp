// Scrolling through a long list, and a touch on a screen full of boxes.
#include <benchmark/benchmark.h>

#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/template.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {
namespace {

class Row : public engine::Component {
 public:
  void SetContent(int number) { Host().Name = std::to_string(number); }
};
const engine::Register<Row> registered{"ScrollListBenchmarkRow"};

void ScrollTenThousandRows(benchmark::State& state) {
  engine::Loop loop;
  engine::Node& root = engine::Template::FromText("list", R"({ "name": "list", "components": {
      "VerticalScrollController": { "ScrollArea": "Area", "Content": "Content" } },
    "children": [ { "name": "Area", "box": { "size": [7, 10] } }, { "name": "Content" } ] })")
                           ->Instantiate();
  const auto row = engine::Template::FromText("row", R"({ "name": "row", "sprite": {}, "box": {},
    "components": { "ScrollListBenchmarkRow": {} }, "children": [ { "sprite": {} }, { "sprite": {} },
      { "label": {} }, { "label": {} }, { "box": {}, "sprite": {} } ] })");
  VerticalScrollController& list = *root.Get<VerticalScrollController>();
  PooledVerticalScrollController<int, Row> rows(list, *row, 14, 1);
  rows.SetScrollParameters(14, 1, 0.5f, 0);
  rows.UpdateDataProvider(std::vector<int>(10'000));
  list.SetContentSize(10'000, true);
  float y = 0;
  for (auto _ : state) {
    list.SetLocalPos(y = y > 9'000 ? 0 : y + 1);  // one row per frame
    loop.Step();
  }
}
BENCHMARK(ScrollTenThousandRows)->Unit(benchmark::kMicrosecond);

void TouchOneOfFiveHundredBoxes(benchmark::State& state) {
  engine::Loop loop;
  engine::Node& board = engine::Node::Make("board");
  for (int i = 0; i < 500; ++i) {
    engine::Node& cell = engine::Node::Make("cell", &board);
    cell.SetPosition(engine::Vec2(i % 25, i / 25));
    cell.Add<engine::BoxCollider>();
  }
  for (auto _ : state) benchmark::DoNotOptimize(engine::BoxCollider::At({12.2f, 9.8f}, {""}));
}
BENCHMARK(TouchOneOfFiveHundredBoxes)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
