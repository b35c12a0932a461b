#include "app/trial.h"

#include "app/simulated_platform.h"
#include "app/start_scene_controller.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "engine/files.h"
#include "engine/read_file.h"
#include "shell/addresses.h"

namespace game {
namespace {

using Type = engine::Value::Type;

// Entries that are allowed at the top level of the trial's JSON file, with the type of each value.
const std::pair<std::string_view, Type> members[] = {
    {"addresses", Type::Object}, {"keys", Type::Object},         {"account", Type::Object},
    {"facebook", Type::Object},  {"installed", Type::String},    {"adverts", Type::Bool},
    {"store", Type::Bool},       {"certificates", Type::String}, {"levels", Type::Bool}};

bool IsKnownMember(const engine::Value::Member& member) {
  return std::any_of(std::begin(members), std::end(members), [&](const auto& known) {
    return known.first == member.first && known.second == member.second.Kind();
  });
}

engine::Value Read(const std::filesystem::path& path) {
  const std::optional<std::string> text = engine::ReadFile(path);
  if (!text) throw std::runtime_error(path.string() + " cannot be read");
  try {
    engine::Value value = engine::Value::Parse(*text);
    if (!value.IsObject()) throw engine::ValueError("not an object");
    for (const auto& member : value.Members())
      if (!IsKnownMember(member))
        throw engine::ValueError(member.first + " is unknown or has the wrong type");
    return value;
  } catch (const engine::ValueError& error) {
    throw std::runtime_error(path.string() + ": " + error.what());
  }
}

// Signs the player in to this account of the game server.
void UseAccount(int64_t id, const std::string& token) {
  UserIdHelper& player = *UserIdHelper::Instance();
  const bool isOther = player.UserId != id;
  player.UserId = id;
  if (isOther) UserIdChangeListener::UserIdChanged();
  player.Token = token;
  player.WriteToDb();
}

}  // namespace

Trial::Trial(const std::filesystem::path& file) : DataFolder(file), _file(Read(file)) {
  DataFolder.replace_extension("data");
  if (const engine::Value* certificates = _file.Find("certificates"))
    Certificates = file.parent_path() / certificates->AsString();
}

void Trial::Apply() const {
  for (const auto& [service, address] : _file["addresses"].Members()) SetAddress(service, address.AsString());
  for (const auto& [service, key] : _file["keys"].Members()) SetKey(service, key.AsString());
  SimulatedPlatform simulated{.Adverts = _file["adverts"].AsBool(),
                              .AttributionStatus = _file["installed"].AsString()};
  // Simulate the store only if the trial has a data folder of its own. Otherwise, simulated purchases would
  // end up in the player's real data.
  simulated.Store = _file["store"].AsBool() && engine::Files::Current().DataFolder() == DataFolder;
  if (const engine::Value* person = _file.Find("facebook"))
    simulated.FacebookUser = {(*person)["token"].AsString(), (*person)["id"].AsString()};
  simulated.Apply();
  StartSceneController::OpensLevelLoader = _file["levels"].AsBool();
  if (const engine::Value* account = _file.Find("account"))
    UseAccount(int64_t((*account)["id"].AsNumber()), (*account)["token"].AsString());
}

}  // namespace game
