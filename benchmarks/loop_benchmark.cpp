// Cost of the engine without drawing.
#include <benchmark/benchmark.h>

#include "engine/loop.h"
#include "engine/tween.h"

namespace {
using namespace engine;

class Ticker : public Component {
 public:
  int Count = 0;
  void OnFrame() override { ++Count; }
  Routine Run() {
    for (;;) co_await NextFrame();
  }
};

// A busy scene: 1,000 nodes, 300 running tweens, 200 routines.
void BusyFrame(benchmark::State& state) {
  Loop loop;
  std::vector<Node*> nodes;
  for (int i = 0; i < 1000; ++i) {
    Node* parent = i % 10 ? nodes[size_t(i - i % 10)] : nullptr;
    nodes.push_back(&Node::Make("node", parent));
    Ticker& ticker = nodes.back()->Add<Ticker>();
    if (i % 5 == 0) ticker.StartRoutine(ticker.Run());
  }
  for (size_t i = 0; i < 300; ++i)
    MoveTo(*nodes[i * 3], Vec3(1, 2, 0), 1).SetRepeats(-1, Repeat::BackAndForth);
  for (auto _ : state) {
    loop.Step(false);
    for (Node* node : nodes) benchmark::DoNotOptimize(node->World());
  }
}
BENCHMARK(BusyFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
