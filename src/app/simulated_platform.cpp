#include "app/simulated_platform.h"

#include "adverts/ad_mediation_agent.h"
#include "analytics/conversion_data_service.h"
#include "store/billing_facade.h"

namespace game {
namespace {

class SimulatedFacebook : public FacebookSdk {
 public:
  explicit SimulatedFacebook(FacebookToken token) : _token(std::move(token)) {}
  void SignIn(std::vector<std::string>, TokenCallback done) override { done(_token); }
  void Refresh(const FacebookToken&, TokenCallback done) override { done(_token); }
  void Send(FacebookRequest, std::function<void(const FacebookResponse&)> done) override { done({}); }

 private:
  const FacebookToken _token;
};

}  // namespace

void SimulatedPlatform::Apply() const {
  BillingFacade::Simulated = Store;
  AdMediationAgent::Simulated = Adverts;
  if (Adverts) AdMediationAgent::Service = nullptr;
  ConversionSdkController::SimulatedStatus = AttributionStatus;
  if (FacebookUser) FacebookSession::Instance()->Sdk = std::make_unique<SimulatedFacebook>(*FacebookUser);
}

}  // namespace game
