#include "items/item_resources_manager.h"

#include "engine/template.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"

namespace game {
namespace {

const engine::Register<ItemResourcesManager> registered{"ItemResourcesManager"};

// Returns the type whose resources this type uses: cubes of all colours share those of the first colour.
const ItemInfo& GetResourceOwner(ItemType type) {
  return GetItemInfo(IsCube(type) ? ItemType::SolidColor1 : type);
}

void CreatePools(const std::vector<const engine::Template*>& templates, const std::vector<int>& sizes) {
  for (size_t i = 0; i < std::min(templates.size(), sizes.size()); ++i)
    if (templates[i]) ObjectPool::Current().CreatePool(*templates[i], sizes[i]);
}

// Adds a pool size of 1 for each template that has no size.
std::vector<int> PadWithOnes(std::vector<int> sizes, size_t count) {
  sizes.resize(std::max(sizes.size(), count), 1);
  return sizes;
}

// The first copy of a template takes longer than later ones. Creates it now and discards it.
void CreateFirstCopy(const engine::Template& piece) { piece.FindErrors(); }

}  // namespace

ItemResources* ItemResourcesManager::GetResources(ItemType type) {
  InitItem(type);
  return _itemResources[size_t(Index(GetResourceOwner(type).Type))].Get();
}

void ItemResourcesManager::InitItem(ItemType type) {
  const ItemInfo& info = GetResourceOwner(type);
  engine::Link<ItemResources>& resources = _itemResources[size_t(Index(info.Type))];
  if (resources) return;
  if (info.Resources.empty())
    return LogManager::Error(LogTags::ItemPrefabLoader, "Error Getting path of the item type:{0}",
                             Name(type));
  const std::string path = "Items/" + std::string(info.Resources);
  if (const engine::Template* bundle = engine::Template::Find(path))
    resources = bundle->Instantiate(&Host()).Get<ItemResources>();
  if (!resources)
    return LogManager::Error(LogTags::ItemPrefabLoader, "Error loading resoures for item:{0} path:{1}", type,
                             path);
  FillPools(info, *resources);
}

void ItemResourcesManager::FillPools(const ItemInfo& info, const ItemResources& resources) {
  if (info.PoolSize > 0)
    CreatePools({resources.Prefab}, {info.PoolSize});
  else if (resources.Prefab)
    CreateFirstCopy(*resources.Prefab);
  CreatePools(resources.Particles, PadWithOnes(info.ParticlePoolSizes, resources.Particles.size()));
  CreatePools(resources.Animators, PadWithOnes(info.AnimatorPoolSizes, resources.Animators.size()));
  _recycleList.insert(_recycleList.end(), resources.Animators.begin(), resources.Animators.end());
}

void ItemResourcesManager::RecycleAll() {
  for (const engine::Template* animator : _recycleList)
    if (animator) ObjectPool::Current().RecycleAll(*animator);
}

}  // namespace game
