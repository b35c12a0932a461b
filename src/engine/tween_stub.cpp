// Keeps the program linking until tween.cpp is there, whose author deletes this file.
#include "engine/tween.h"
namespace engine {
struct Tweens::Store {};
Tweens::Tweens() {}
Tweens::~Tweens() {}
void Tweens::Step(float) {}
void Tweens::KillAll() {}
bool Tween::Alive() const { return false; }
}  // namespace engine
