// Who speaks in the log.
#pragma once

#include <optional>
#include <string_view>

namespace game {

// In the order of their numbers. The spellings are part of the log's format.
// clang-format off
#define GAME_LOG_TAGS(TAG) \
  TAG(AbTesting) TAG(Attribution) TAG(AttributionHelper) TAG(AndroidTessaryNativeTools)                      \
  TAG(AskLifeDialog) TAG(AssetBundleUtils) TAG(AudioManager) TAG(AvatarAnimation) TAG(BackendCaller)         \
  TAG(BackendRequestHandler) TAG(BaseModule) TAG(BaseVariantProcessor) TAG(HttpLibrary)                      \
  TAG(BuyCoinsDialog) TAG(TessaryBillingHelper) TAG(TessaryDateTime) TAG(TessaryNativeTools)                 \
  TAG(TessaryPurchases) TAG(TessarySceneManager) TAG(ChatTab) TAG(ChestHelper) TAG(CollectAnimation)         \
  TAG(ColoredBalloonItem) TAG(Command) TAG(ConnectToFacebookCommand) TAG(CreateTeamAction)                   \
  TAG(DatabaseManager) TAG(DialogManager) TAG(DownloadManager) TAG(EasterEgg) TAG(EgoDialog)                 \
  TAG(FBFriendsManager) TAG(FBImagesManager) TAG(FacebookExecutor) TAG(FacebookFriendDisplay)                \
  TAG(FacebookFriendsHelper) TAG(FacebookHelper) TAG(FacebookImageUtils) TAG(FbRequestManager)               \
  TAG(FetchRequestsProcessor) TAG(FocusListener) TAG(GameStarter) TAG(GameStateSyncCommand)                  \
  TAG(GameStateSyncReply) TAG(GetFriendsHihgestLevelReply) TAG(GetFriendsScoresCommand)                      \
  TAG(GetFriendsScoresReply) TAG(GetStarChestReply) TAG(GetStarChestStatusReply) TAG(Grid)                   \
  TAG(HighScoresPanel) TAG(ImageLibrary) TAG(InitCommand) TAG(InitialManager) TAG(InventoryHelper)           \
  TAG(IosTessaryNativeTools) TAG(ItemGroup) TAG(JoinTeamAction) TAG(LeaveTeamAction) TAG(Level)              \
  TAG(LevelBuilder) TAG(LevelHelper) TAG(LevelLoader) TAG(LevelProgressReply) TAG(LifeSentCommand)           \
  TAG(LifeStatusHelper) TAG(LoadingScreenDisplayer) TAG(LogManager) TAG(LoginUtils) TAG(LostDialog)          \
  TAG(MapBuilder) TAG(MapTutorial) TAG(NativeToolsSupport) TAG(NetworkHelper) TAG(Notification)              \
  TAG(ObjectPool) TAG(OneAction) TAG(OpenStarChestReply) TAG(Particles) TAG(LumoAnalytics)                   \
  TAG(PingCommand) TAG(PingReply) TAG(GetServerInfoReply) TAG(PreLevelDialog) TAG(QuitDialog)                \
  TAG(RequestToJoinEntry) TAG(ResetManager) TAG(SalesData) TAG(ScoreBarStar) TAG(SearchTeamAction)           \
  TAG(ShopPageController) TAG(ShuffleManager) TAG(SocialHelper) TAG(SocialLoading) TAG(SocialService)        \
  TAG(SocialSession) TAG(SocialTeamModule) TAG(SocketHelper) TAG(SolidColorItem) TAG(SpriteClipping)         \
  TAG(Support) TAG(SyncChestReply) TAG(SyncInventoryReply) TAG(TiledToItemType) TAG(TavoChestDialog)         \
  TAG(TopPanelGoalUi) TAG(Tutorial) TAG(UserIdHelper) TAG(UserModule) TAG(ValidatePaymentReply)              \
  TAG(VersionUpgrade) TAG(HelpEntry) TAG(FillInboxAction) TAG(CreateTeam) TAG(Badges) TAG(MyTeamTab)         \
  TAG(SearchTeamTab) TAG(SocialInboxMessage) TAG(ChatMessage) TAG(LifeRequest) TAG(FriendEntry)              \
  TAG(SocialChatModule) TAG(TeamInfoJoinDialog) TAG(EmojiHelper) TAG(MapAnimationController)                 \
  TAG(MapUIAnimationController) TAG(LeaderboardPageController) TAG(LeaderBoardDao) TAG(AlternativeMap)       \
  TAG(InboxDao) TAG(WinDialog) TAG(FishItem) TAG(Cell) TAG(ChampionsLeague) TAG(CLRewardsDialog)             \
  TAG(GeneratorItem) TAG(BlasterItem) TAG(ItemPrefabLoader) TAG(Events) TAG(SpriteButtonListener)            \
  TAG(GamePlay) TAG(BarrelItem) TAG(DailyBonus) TAG(EventSender) TAG(NameChange) TAG(SyncFullCommand)        \
  TAG(RemoteConfigChecker) TAG(BadWordController) TAG(ChangeTeam) TAG(ConsentHelper) TAG(FireworkItem)       \
  TAG(BoosterManager)
// clang-format on

enum class LogTags {
#define TAG(name) name,
  GAME_LOG_TAGS(TAG)
#undef TAG
};

std::string_view Name(LogTags tag);
// The tag with that name, or none.
std::optional<LogTags> FindLogTag(std::string_view name);

}  // namespace game
