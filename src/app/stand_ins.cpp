#include "app/stand_ins.h"

#include "adverts/ad_mediation_agent.h"
#include "analytics/conversion_data_service.h"
#include "store/billing_facade.h"

namespace game {
namespace {

class AgreeingPlayer : public FacebookWindows {
 public:
  explicit AgreeingPlayer(FacebookToken token) : _token(std::move(token)) {}
  void SignIn(std::vector<std::string>, SignedIn done) override { done(_token); }
  void Refresh(const FacebookToken&, SignedIn done) override { done(_token); }
  void Send(FacebookRequest, std::function<void(const FacebookAnswer&)> done) override { done({}); }

 private:
  const FacebookToken _token;
};

}  // namespace

void StandIns::Begin() const {
  BillingFacade::Simulated = Store;
  AdMediationAgent::Simulated = Adverts;
  if (Adverts) AdMediationAgent::Service = nullptr;
  ConversionSdkController::TrialStatus = Installed;
  if (Friend) FacebookSession::Instance()->Windows = std::make_unique<AgreeingPlayer>(*Friend);
}

}  // namespace game
