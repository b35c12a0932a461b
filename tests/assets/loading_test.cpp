// Loads all scenes, templates, clips and effects in the same way as the game. Errors name the file and the
// place in it.
#include <gtest/gtest.h>

#include "engine/animator.h"
#include "engine/assets.h"
#include "engine/effect_kind.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/template.h"

namespace engine {
namespace {

// Checks that the node has all parts and actions that its clips use.
void CheckClips(const std::string& file, const Animator& animator) {
  const std::string place = file + " " + animator.Host().Name;
  if (!animator.Clips) return;
  for (const std::string& part : animator.Clips->Parts)
    EXPECT_TRUE(animator.Host().Find(part))
        << place << ": its clips move \"" << part << "\", which doesn't exist";
  for (const Clip& clip : animator.Clips->States)
    for (const Clip::Event& event : clip.Events)
      if (event.Name.find('.') != std::string::npos)
        EXPECT_TRUE(FindAction(animator.Host(), event.Name))
            << place << ": state " << clip.Name << " finds no action " << event.Name;
}

TEST(Loading, FindsNoErrorsInScenesAndTemplates) {
  for (const std::string& name : Template::AllNames()) {
    Loop loop;
    const Template* kind = Template::Find(name);
    ASSERT_TRUE(kind) << name;
    for (const std::string& error : kind->FindErrors()) ADD_FAILURE() << name << ".json: " << error;
    Node& asleep = Node::Make("Asleep");
    asleep.SetActive(false);
    for (const Animator* animator : kind->Instantiate(&asleep).GetAllInChildren<Animator>(true))
      CheckClips(name + ".json", *animator);
  }
}

TEST(Loading, FindsNoErrorsInClipsAndEffects) {
  for (const std::string& name : ListAssets("clips", ".json")) EXPECT_TRUE(ClipSet::Find(name)) << name;
  for (const std::string& name : ListAssets("effects", ".json")) EXPECT_TRUE(EffectKind::Find(name)) << name;
}

}  // namespace
}  // namespace engine
