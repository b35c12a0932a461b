// All keys of the three key/value tables, with their owners and the format of their values. Unless stated
// otherwise, numbers are stored as decimal text and times as Unix seconds; a flag is "1" or missing. "+ user
// id" marks keys that end with the player's id (see UserKey), so that accounts on the same device don't share
// values.
#pragma once

#include "data/stored_key.h"

namespace game {

// Table "simple_properties", accessed through SimpleDbPropertyDao. Only a full wipe empties it.

// Keys of UserIdHelper: the player's accounts, team and name. An id of 0 means none. Tokens must never be
// logged.
inline constexpr StoredKey KeyUserId = "UserId";
inline constexpr StoredKey KeyUserToken = "UserToken";
inline constexpr StoredKey KeyFacebookId = "FBId";
inline constexpr StoredKey KeyFacebookToken = "FBToken";
inline constexpr StoredKey KeyFacebookName = "FBName";
inline constexpr StoredKey KeyTeamId = "TeamId";
inline constexpr StoredKey KeyTeamName = "TeamName";
inline constexpr StoredKey KeyTeamMemberCount = "TeamMemberCount";
inline constexpr StoredKey KeyNickName = "NickName";
inline constexpr StoredKey KeyOldUserId = "OldUserId";  // account that becomes active after a logout
inline constexpr StoredKey KeyOldUserToken = "OldUserToken";
inline constexpr StoredKey KeyOldUsers = "OldUsers";     // guest accounts: level id "token" …
inline constexpr StoredKey KeyDeviceId = "KeyDeviceId";  // 22 characters
inline constexpr StoredKey KeyUserWithoutProgress =
    "MissingProgress";  // account whose progress hasn't arrived

// Keys of UserSettings. Switches are stored as "t" or "f".
inline constexpr StoredKey KeyCounter = "StartCounter";
inline constexpr StoredKey KeyLang = "SelectedLang";
inline constexpr StoredKey KeyChatEnabled = "ChatEnabled";
inline constexpr StoredKey KeyMusic = "MusicEnabled";
inline constexpr StoredKey KeyFx = "FxEnabled";

// Keys of FastPropertiesHelper: the game server's counter of account changes, and the player's team.
inline constexpr StoredKey KeySyncId = "KeySyncId";
inline constexpr StoredKey KeyConfirmedSyncId =
    "AnsweredSyncId";  // KeySyncId's value, plus "?" if a response is pending; not updated by older versions
inline constexpr StoredKey KeyIsInSocialTeam = "KeyIsInSocialTeam";  // "1" or "0"
inline constexpr StoredKey KeyAskLifeAvailableTime = "KeyAskLifeAvailableTime";

// Keys of ServerInfoDataHelper: latest information from the game server.
inline constexpr StoredKey KeyServerMaxLevel = "ServerMaxLevel";
inline constexpr StoredKey KeyServerVersion = "ServerVersion";
inline constexpr StoredKey KeyClientMinVersion = "ClientMinVersion";

// Keys of VersionUpgrade, which migrates data of older versions.
inline constexpr StoredKey KeyVersion = "Current_Version";  // version of the game that last used the data
inline constexpr StoredKey KeyNumberOfLifes = "number_of_lifes";  // only in older versions

// Balances on which the game server and this device last agreed, followed by any newer balances that this
// device has sent. inventory_record.cpp explains the format.
inline constexpr StoredKey KeyConfirmedBalances = "AgreedBalances";
inline constexpr StoredKey KeyUnknownBalances = "UnknownBalances";  // as received from the server, in Base64

// Keys of LifeStatusHelper. Each value is a pair of server and device time (see DoubleDate).
inline constexpr StoredKey KeyLifeTimer = "life_dt";
inline constexpr StoredKey KeyUnlimited = "life_u";

// Latest time sent by the game server. Stored by TessaryDateTime.
inline constexpr StoredKey KeyServerPingTime = "ServerPingTime";

// Earliest times of the next local notifications about the inbox, the star chest and the level chest.
inline constexpr StoredKey KeyNextInboxNotification = "InboxNotificationKey";
inline constexpr StoredKey KeyNextStarNotification = "StarNotificationKey";
inline constexpr StoredKey KeyNextTavoNotification = "TavoNotificationKey";

// Levels and tutorials.
inline constexpr StoredKey KeyPendingWin = "KeptWin";  // won level whose celebration hasn't ended, as JSON
inline constexpr StoredKey KeyPendingCashClaim =
    "CashClaim";  // id of the reward for a won level, until the server has confirmed the claim
inline constexpr StoredKey KeyDoubledCashReward =
    "CashDoubled";  // id of the reward, if a video has doubled it
inline constexpr StoredKey KeyCashLeagueStages =
    "CashStages";  // number of won league stages, which the reward server counts as levels
inline constexpr StoredKey KeyGamePlayCrash = "GamePlayCrash";  // set while a level is open in the foreground
inline constexpr StoredKey TapToSkipKey = "TapToSkipCount";
inline constexpr StoredKey KeyLevelTryCount = "LevelTryCount";  // + user id: level,count
inline constexpr StoredKey KeyTutorialStarChestStart = "TutorialStarChestStart";
inline constexpr StoredKey KeyTutorialStarChestOpen = "TutorialStarChestOpen";
inline constexpr StoredKey KeyTutorialDailyBonus = "TutorialDailyBonus";
inline constexpr StoredKey KeyTutorialTeamChest = "TutorialTeamChest";
inline constexpr StoredKey KeyTutorialTeamTournament = "TutorialTeamTournament";

// Dialogs, map and store.
inline constexpr StoredKey KeyRateLevel = "Key_Rate_Level";
inline constexpr StoredKey KeyRateUs = "Key_Rate_Us";
inline constexpr StoredKey KeyCountry = "Country";
inline constexpr StoredKey KeyHighestBoughtPackage = "KeyHighestBoughtPackage";
inline constexpr StoredKey KeyStoreOrderCount =
    "HasOrdered";  // number of store orders since the installation
inline constexpr StoredKey KeyGoodsWithoutOrder =
    "LateGoods";                                     // goods received before the first order: type:amount:…
inline constexpr StoredKey KeyPricePrefix = "prc_";  // + product id in lower case: its price as text

// Variants of A/B tests.
inline constexpr StoredKey KeyAbFreeEgo = "KeyAB_FreeEgo";
inline constexpr StoredKey KeyAbFreeEgoInterval = "KeyAB_FreeEgo_Interval";
inline constexpr StoredKey KeyAbMoveCount = "KeyAB_MoveCount";
inline constexpr StoredKey KeyAbSocialTutorial = "KeyAB_SocialTutorial";
inline constexpr StoredKey KeyAbLevelMove = "KeyAB_LevelMove";
inline constexpr StoredKey KeyAbBundle = "KeyAB_Bundle";
inline constexpr StoredKey KeyAbWaitingList = "KeyAB_WaitingABList";  // JSON
inline constexpr StoredKey KeyAbConsumedPrefix = "ab_";               // + Base64 of type and address

// Keys of LumoAnalytics: time of the installation, and the player's returns on the first three days after it.
inline constexpr StoredKey KeyInstallDate = "InstallDate";      // milliseconds
inline constexpr StoredKey KeyDaysRetention = "DaysRetention";  // see LumoAnalytics::SendRetentionEvents

// Teams, events and the champions league.
inline constexpr StoredKey KeyTeamChangeList = "TeamChangeList";  // + user id: action-user-team:…
inline constexpr StoredKey KeyPendingTeamPrice =
    "UnpaidTeam";  // + user id: price of a new team, until the server has responded
inline constexpr StoredKey KeyReceivedMessages =
    "ReceivedMessages";  // + user id: messages that have given a reward, as |kind and id|kind and id|…
inline constexpr StoredKey KeyCrownRush = "CrownRush";  // + user id: event:stage
inline constexpr StoredKey KeyCrownRushBackup = "CrownRushBackup";
inline constexpr StoredKey KeyStarTournament = "StarTournament";  // + user id: event:status:group:rank
inline constexpr StoredKey KeyTempStarTournament =
    "Temp";  // + KeyStarTournament + user id: event of an inactive account, as JSON
inline constexpr StoredKey KeyTeamTournament =
    "TeamTournament";  // + user id: event:status:group:extra time:disabled
inline constexpr StoredKey KeyTempTeamTournament =
    "TempTeamTournament";  // + KeyTeamTournament + user id: event of an inactive account, as JSON
inline constexpr StoredKey KeyPendingEventClaim =
    "Claim";  // + the event's key: event whose prize is being claimed, until the server responds
inline constexpr StoredKey KeyLastClaimedEvent =
    "Claimed";  // + the event's key: last event whose prize was paid
inline constexpr StoredKey KeyUnannouncedTournament =
    "Announcement";  // + the event's key: the event, until it has been announced
inline constexpr StoredKey KeyTournamentUnknownSince =
    "Unknown";  // + the event's key: when the server first sent no state for the event
inline constexpr StoredKey KeyTeamChestDisplayStatus = "TeamChestDisplayStatus";  // + user id: event:state:…
inline constexpr StoredKey KeyChampionsLeagueStatus = "ChampionsLeagueStatus";    // a ClStatusType by name
inline constexpr StoredKey KeyChampionsLeagueId = "ChampionsLeagueId";
inline constexpr StoredKey KeyChampionsLeagueEndTime = "ChampionsLeagueEndTime";
inline constexpr StoredKey KeyChampionsLeagueLevels = "ChampionsLeagueLevels";  // lines of level,moves
inline constexpr StoredKey KeyLastClaimedLeague =
    "ChampionsLeagueClaimed";  // + user id: last league whose prize was paid
inline constexpr StoredKey KeyPendingChampionsLeagueClaim =
    "ChampionsLeagueClaim";  // + user id: league whose prize is being claimed, until the server responds
inline constexpr StoredKey KeyChampionsLeagueRewards = "ChampionsLeagueRewards";  // as received, JSON
inline constexpr StoredKey KeyChampionsLeagueRewardsInvalidSince =
    "ChampionsLeagueUnknown";  // when the prizes of the finished league were first found to be invalid

// Table "once_operations", accessed through OnceDataHelper. It is emptied whenever the account changes.

// Tutorials and unlock animations that have been shown.
inline constexpr StoredKey KeyTutorial10 = "Tutorial10";
inline constexpr StoredKey KeyTutorial13 = "Tutorial13";
inline constexpr StoredKey KeyTutorial17 = "Tutorial17";
inline constexpr StoredKey KeyTutorial20 = "Tutorial20";
inline constexpr StoredKey KeyTutorialPrelevel = "TutorialPrelevel";
inline constexpr StoredKey KeyAnvilUnlocked = "AnvilUnlocked";
inline constexpr StoredKey KeyBoxingGloveUnlocked = "BoxingGloveUnlocked";
inline constexpr StoredKey KeyHammerUnlocked = "HammerUnlocked";
inline constexpr StoredKey KeyShuffle = "ShuffleUnlocked";

inline constexpr StoredKey KeyUserEnteredMap = "UserEnteredMap";
inline constexpr StoredKey KeyHasJoinedTeam = "JoinTeam";               // has joined or created a team
inline constexpr StoredKey SocialTeamPendinKey = "social_team_";        // + team id: join request sent
inline constexpr StoredKey KeyReportedLevelPrefix = "LevelCompleted_";  // + level: reported to attribution
inline constexpr StoredKey KeyBeforeFocus = "life_bf";  // seconds towards the next life at the last pause
inline constexpr StoredKey KeyEventDuration =
    "KeyEventDuration";  // last known time, as 2^31 - 1 - time; detects a changed clock

// Table "simple_sync_properties", accessed through SimpleSyncPropertiesDAO.

inline constexpr StoredKey KeyTavoChest = "TavoChest";  // current level when the level chest was last opened
inline constexpr StoredKey KeyUnconfirmedGoods =
    "PaidGoods";                                          // purchases unknown to the server: type:amount:…
inline constexpr StoredKey KeyDailyBonus = "DailyBonus";  // + user id: when a card was picked
inline constexpr StoredKey KeyChampionsLeagueLevelIndex =
    "ChampionsLeagueLevelIndex";  // won stages:unreported stars

// Keys that are used in several of the tables above.

inline constexpr StoredKey KeySocialTutorialCompleted =
    "TutorialSocialCompleted";  // in "once_operations" and "simple_properties"
// This key has a different meaning in each table. In "simple_properties": stars to collect, id of the team's
// leader, and badge, as "target:leader:badge". In "simple_sync_properties": id of the team with which the
// reward was claimed. In "once_operations": id of the last event reported to analytics.
inline constexpr StoredKey KeyTeamChestInfo = "TeamChestInfo";
inline constexpr StoredKey KeyChampionsLeagueGroup =
    "ChampionsLeagueGroup";  // in "simple_properties", with and without + user id
inline constexpr StoredKey KeyChampionsLeagueRank =
    "ChampionsLeagueRank";  // in "once_operations"; + user id in "simple_properties"

// Keys that a repair of the database doesn't restore from the backup (see database_repair.h). Their values,
// such as pending wins and purchases, may have been processed since then. Restoring them could grant the
// coins or goods again.

inline constexpr StoredKey UnrestorableKeys[] = {KeyPendingWin, KeyPendingCashClaim, KeyUnconfirmedGoods,
                                                 KeyConfirmedBalances, KeyConfirmedSyncId};

// Keys of older versions, deleted when found.

inline constexpr StoredKey KeyGameFriendsCount = "GameFriendsCount";
inline constexpr StoredKey RetiredStarChestKeys[] = {"StarChest_Available_Time",
                                                     "StarChest_Old_Available_Time", "StarChest_Marked"};
inline constexpr StoredKey RetiredAbKeys[] = {"KeyAB_TavoChest", "KeyAB_StarChest",     "KeyAB_LifeDuration",
                                              "KeyAB_EGO",       "Key_AB_StarChest_01", "KeyAB_Unlimited",
                                              "KeyAB_PiggyBank", "KeyAB_PiggyBankNew",  "KeyAB_CoinReward"};

}  // namespace game
