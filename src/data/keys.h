// Every key of the three key/value tables, with its owner and the form of its value. Numbers are decimal
// texts and times Unix seconds unless stated; a flag is "1" or missing. "+ user id" marks keys that end with
// the player's id in decimal, so that several accounts on one device don't mix.
#pragma once

#include "data/stored_key.h"

namespace game {

// Table "simple_properties", through SimpleDbPropertyDao. Only a full wipe empties it.

// UserIdHelper: who the player is. An id of 0 means none; tokens never reach a log.
inline constexpr StoredKey KeyUserId = "UserId";
inline constexpr StoredKey KeyUserToken = "UserToken";
inline constexpr StoredKey KeyFacebookId = "FBId";
inline constexpr StoredKey KeyFacebookToken = "FBToken";
inline constexpr StoredKey KeyFacebookName = "FBName";
inline constexpr StoredKey KeyTeamId = "TeamId";
inline constexpr StoredKey KeyTeamName = "TeamName";
inline constexpr StoredKey KeyTeamMemberCount = "TeamMemberCount";
inline constexpr StoredKey KeyNickName = "NickName";
inline constexpr StoredKey KeyOldUserId = "OldUserId";  // the account that a logout brings back
inline constexpr StoredKey KeyOldUserToken = "OldUserToken";
inline constexpr StoredKey KeyOldUsers = "OldUsers";     // all that wait: level, id and "token", by blanks
inline constexpr StoredKey KeyDeviceId = "KeyDeviceId";  // 22 letters
inline constexpr StoredKey KeyMissingProgress = "MissingProgress";  // the account that it belongs to

// UserSettings. Switches are "t" or "f".
inline constexpr StoredKey KeyCounter = "StartCounter";
inline constexpr StoredKey KeyLang = "SelectedLang";
inline constexpr StoredKey KeyChatEnabled = "ChatEnabled";
inline constexpr StoredKey KeyMusic = "MusicEnabled";
inline constexpr StoredKey KeyFx = "FxEnabled";

// FastPropertiesHelper.
inline constexpr StoredKey KeySyncId = "KeySyncId";
inline constexpr StoredKey KeyAnsweredSyncId =
    "AnsweredSyncId";  // the same, with "?" while an answer is awaited; older games leave it as it was
inline constexpr StoredKey KeyIsInSocialTeam = "KeyIsInSocialTeam";  // "1" or "0"
inline constexpr StoredKey KeyAskLifeAvailableTime = "KeyAskLifeAvailableTime";

// ServerInfoDataHelper: what the game server last said.
inline constexpr StoredKey KeyServerMaxLevel = "ServerMaxLevel";
inline constexpr StoredKey KeyServerVersion = "ServerVersion";
inline constexpr StoredKey KeyClientMinVersion = "ClientMinVersion";

// VersionUpgrade.
inline constexpr StoredKey KeyVersion = "Current_Version";
inline constexpr StoredKey KeyNumberOfLifes = "number_of_lifes";  // of older versions

// The balances that game server and device last agreed on, "|", and those sent since: type:amount:…
inline constexpr StoredKey KeyAgreedBalances = "AgreedBalances";
inline constexpr StoredKey KeyUnknownBalances = "UnknownBalances";  // as received, in Base64

// LifeStatusHelper: pairs of server and device time, see DoubleDate.
inline constexpr StoredKey KeyLifeTimer = "life_dt";
inline constexpr StoredKey KeyUnlimited = "life_u";

// TessaryDateTime.
inline constexpr StoredKey KeyServerPingTime = "ServerPingTime";

// Local notifications: none of that kind before this time.
inline constexpr StoredKey KeyInboxNotification = "InboxNotificationKey";
inline constexpr StoredKey KeyStarNotification = "StarNotificationKey";
inline constexpr StoredKey KeyTavoNotification = "TavoNotificationKey";

// Levels and tutorials.
inline constexpr StoredKey KeyKeptWin = "KeptWin";  // a won level whose show hasn't ended, as JSON
inline constexpr StoredKey KeyCashClaim =
    "CashClaim";  // the reward of a won level that the server may not know
inline constexpr StoredKey KeyCashDoubled = "CashDoubled";      // the same, once its video was seen
inline constexpr StoredKey KeyCashStages = "CashStages";        // of the league that were claimed as levels
inline constexpr StoredKey KeyGamePlayCrash = "GamePlayCrash";  // there while a level is played in sight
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
inline constexpr StoredKey KeyHasOrdered = "HasOrdered";  // how often since the installation, in the store
inline constexpr StoredKey KeyLateGoods = "LateGoods";    // handed over while that was missing: type:amount:…
inline constexpr StoredKey KeyPricePrefix = "prc_";       // + product id in lower case: its price as text

// Variants of A/B tests.
inline constexpr StoredKey KeyAbFreeEgo = "KeyAB_FreeEgo";
inline constexpr StoredKey KeyAbFreeEgoInterval = "KeyAB_FreeEgo_Interval";
inline constexpr StoredKey KeyAbMoveCount = "KeyAB_MoveCount";
inline constexpr StoredKey KeyAbSocialTutorial = "KeyAB_SocialTutorial";
inline constexpr StoredKey KeyAbLevelMove = "KeyAB_LevelMove";
inline constexpr StoredKey KeyAbBundle = "KeyAB_Bundle";
inline constexpr StoredKey KeyAbWaitingList = "KeyAB_WaitingABList";  // JSON
inline constexpr StoredKey KeyAbConsumedPrefix = "ab_";               // + Base64

// Analytics.
inline constexpr StoredKey KeyInstallDate = "InstallDate";      // milliseconds
inline constexpr StoredKey KeyDaysRetention = "DaysRetention";  // "1", "11", "11111" after 1, 2, 3 days

// Teams, events and the champions league. Fields are joined by ":".
inline constexpr StoredKey KeyTeamChangeList = "TeamChangeList";  // + user id: action-user-team:…
inline constexpr StoredKey KeyUnpaidTeam =
    "UnpaidTeam";  // + user id: the price of a new team, until the server has answered
inline constexpr StoredKey KeyReceivedMessages =
    "ReceivedMessages";  // + user id: |kind and id|kind and id|… of what has given something
inline constexpr StoredKey KeyCrownRush = "CrownRush";  // + user id: event:stage
inline constexpr StoredKey KeyCrownRushBackup = "CrownRushBackup";
inline constexpr StoredKey KeyStarTournament = "StarTournament";  // + user id: event:status:group:rank
inline constexpr StoredKey KeyTempStarTournament = "Temp";        // + the key above: the event as JSON
inline constexpr StoredKey KeyTeamTournament = "TeamTournament";  // + user id: event:status:group:time:off
inline constexpr StoredKey KeyTempTeamTournament = "TempTeamTournament";  // + the key above, likewise
inline constexpr StoredKey KeyEventClaim =
    "Claim";  // + the key of the state: the event whose prize was asked for, until it is answered
inline constexpr StoredKey KeyEventClaimed = "Claimed";  // + the same: the last one whose prize was paid
inline constexpr StoredKey KeyTournamentAnnouncement =
    "Announcement";  // + the key of the state: its event, until it was announced
inline constexpr StoredKey KeyTournamentUnknown =
    "Unknown";  // + the key of the state: since when the server doesn't know it
inline constexpr StoredKey KeyTeamChestDisplayStatus = "TeamChestDisplayStatus";  // + user id: event:…
inline constexpr StoredKey KeyChampionsLeagueStatus = "ChampionsLeagueStatus";    // by name
inline constexpr StoredKey KeyChampionsLeagueId = "ChampionsLeagueId";
inline constexpr StoredKey KeyChampionsLeagueEndTime = "ChampionsLeagueEndTime";
inline constexpr StoredKey KeyChampionsLeagueLevels = "ChampionsLeagueLevels";    // as received
inline constexpr StoredKey KeyChampionsLeagueClaimed = "ChampionsLeagueClaimed";  // + user id: the league
inline constexpr StoredKey KeyChampionsLeagueClaim =
    "ChampionsLeagueClaim";  // + user id: the same, until the server has answered
inline constexpr StoredKey KeyChampionsLeagueRewards = "ChampionsLeagueRewards";  // as received, JSON
inline constexpr StoredKey KeyChampionsLeagueUnknown =
    "ChampionsLeagueUnknown";  // since when nobody can read what the finished one earns

// Table "once_operations", through OnceDataHelper. Each change of the account empties it.

// Tutorials and unlocking animations that were shown.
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
inline constexpr StoredKey KeyJoinTeam = "JoinTeam";               // joined or created a team once
inline constexpr StoredKey SocialTeamPendinKey = "social_team_";   // + team id: asked to join it
inline constexpr StoredKey KeyLevelCompleted = "LevelCompleted_";  // + level: attribution knows of it
inline constexpr StoredKey KeyBeforeFocus = "life_bf";  // seconds towards the next life when put away
inline constexpr StoredKey KeyEventDuration =
    "KeyEventDuration";  // 2^31 - 1 - the last known time, for events

// Table "simple_sync_properties", through SimpleSyncPropertiesDAO.

inline constexpr StoredKey KeyTavoChest = "TavoChest";  // current level when the level chest was opened last
inline constexpr StoredKey KeyPaidGoods = "PaidGoods";  // bought and not confirmed: type:amount:…
inline constexpr StoredKey KeyDailyBonus = "DailyBonus";  // + user id: when a card was picked
inline constexpr StoredKey KeyChampionsLeagueLevelIndex = "ChampionsLeagueLevelIndex";  // level:stars

// In several tables.

inline constexpr StoredKey KeySocialTutorialCompleted = "TutorialSocialCompleted";  // once and simple
// Simple: target:leader:badge. Synced: the team with which the reward was claimed. Once: the last event
// reported.
inline constexpr StoredKey KeyTeamChestInfo = "TeamChestInfo";
inline constexpr StoredKey KeyChampionsLeagueGroup = "ChampionsLeagueGroup";  // simple, also + user id; once
inline constexpr StoredKey KeyChampionsLeagueRank = "ChampionsLeagueRank";    // simple + user id; once

// Left by older versions, and deleted where they are found.

inline constexpr StoredKey KeyGameFriendsCount = "GameFriendsCount";
inline constexpr StoredKey RetiredStarChestKeys[] = {"StarChest_Available_Time",
                                                     "StarChest_Old_Available_Time", "StarChest_Marked"};
inline constexpr StoredKey RetiredAbKeys[] = {"KeyAB_TavoChest", "KeyAB_StarChest",     "KeyAB_LifeDuration",
                                              "KeyAB_EGO",       "Key_AB_StarChest_01", "KeyAB_Unlimited",
                                              "KeyAB_PiggyBank", "KeyAB_PiggyBankNew",  "KeyAB_CoinReward"};

}  // namespace game
