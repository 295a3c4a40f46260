/*
 * Ties scene paths to the functions that make the scenes, marks each as a screen or an overlay,
 * and gives some of them sample parameters. Macros wrap functions that are known here only by
 * name, and two small templates take the path from the parameter struct. Nothing is made while the
 * table is built: a maker or a sample runs only when it is called from its row. The same table
 * serves to turn a typed name into a path, and a row is opened by handing its path to the scene
 * manager.
 */
#include "app/Scenes.h"

#include "app/SplashParams.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "features/account/AccountOverlays.h"
#include "features/auction/AuctionScenes.h"
#include "features/battle/FightScenes.h"
#include "features/cards/CardOverlay.h"
#include "features/enhance/AnimationScenes.h"
#include "features/gallery/GalleryScenes.h"
#include "features/heroes/ItemInfoOverlay.h"
#include "features/home/AssignCardScene.h"
#include "features/home/WithdrawOverlay.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/HomeScenes.h"
#include "features/navigation/LiveBattleScenes.h"
#include "features/navigation/ProfileScenes.h"
#include "features/navigation/RankingScenes.h"
#include "features/navigation/RewardScenes.h"
#include "features/navigation/ShopScenes.h"
#include "features/navigation/TribeScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/payments/PaymentScenes.h"
#include "features/profile/CodeScenes.h"
#include "features/profile/PickerScenes.h"
#include "features/rewards/WheelOfFortuneParams.h"
#include "features/shop/PackScenes.h"
#include "ui/ShopParams.h"
#include "ui/WarningOverlay.h"

// Screens have no headers, so a row declares the function that it names: a maker, or one that gives sample parameters.
#define MAKER(function)                                                                                                \
    [] {                                                                                                               \
        extern std::unique_ptr<Scene> function();                                                                      \
        return function();                                                                                             \
    }
// The extern in the body declares the function in the namespace around the place of use. So both
// macros belong in a function at global scope, as in sceneTable(): inside the unnamed namespace
// they would name another function, which nobody defines. A misspelt name gets past the compiler
// and fails only at the link.
#define SAMPLE(function)                                                                                               \
    [] {                                                                                                               \
        extern SceneParams function();                                                                                 \
        return function();                                                                                             \
    }

namespace {

using Maker = decltype(SceneRow::make);
using Sample = decltype(SceneRow::sample);

// Params can't be deduced from the arguments, so each row has to name it, and the row then carries
// the very path that the struct declares. Without a second argument the row gets an empty Sample,
// so whoever wants to call it must look first.
template <ParameterStruct Params>
SceneRow screen(Maker make, Sample sample = {})
{
    return {Params::scenePath, SceneRow::Kind::Screen, make, std::move(sample)};
}

// Differs from screen() only in the kind, which openScene() reads later. A scene listed with the
// wrong one of the two would have the right path and maker, yet be opened in the wrong way.
template <ParameterStruct Params>
SceneRow overlay(Maker make, Sample sample = {})
{
    return {Params::scenePath, SceneRow::Kind::Overlay, make, std::move(sample)};
}

// The lambda keeps the bare pointer and no copy of the text, so the text must outlive the row.
// String literals do.
Sample sample(const char* json)
{
    // Parsing waits until the sample is asked for, so a mistake in the text doesn't show while the
    // table is built. There is no fallback either: the text must be valid JSON.
    return [json] { return Json::parse(json).value(); };
}

} // namespace

// Builds a new vector on each call, so keep the result if you need it more than once. A sample
// takes one of three forms: a short JSON text, a function wrapped by SAMPLE, or a lambda that
// fills the struct. AssignCardParams uses the last, so that its previous scene follows
// LaborParams::scenePath if that path ever changes. A scene without a row here can't be found by
// its short name.
std::vector<SceneRow> sceneTable()
{
    // In the alphabetical order of their paths.
    return {
        overlay<AlertParams>(MAKER(makeAlertOverlay),
                             sample(R"({"title": "Error", "text": "Error occurred", "buttonText2": "Cancel"})")),
        screen<AssignCardParams>(MAKER(makeAssignCardScene),
                                 [] { return AssignCardParams{.previousScene = LaborParams::scenePath}; }),
        overlay<AuctionSearchByPriceParams>(MAKER(makeAuctionSearchByPriceOverlay)),
        screen<OpponentsParams>(MAKER(makeBattle)),
        screen<BattleAnimationParams>(MAKER(makeBattleAnimationScene), SAMPLE(sampleBattleAnimation)),
        overlay<BundleDetailsParams>(MAKER(makeBundleDetailsView)),
        overlay<CaptchaParams>(MAKER(makeCaptchaOverlay)),
        overlay<CaptureEmailParams>(MAKER(makeCaptureEmailOverlay)),
        overlay<CardOverlayParams>(MAKER(makeCardOverlay), SAMPLE(sampleCardOverlay)),
        overlay<CardSelectParams>(MAKER(makeCardSelectOverlay)),
        screen<CardsParams>(MAKER(makeCards)),
        overlay<ChangeNameParams>(MAKER(makeChangeNameOverlay)),
        overlay<CharkhoneAgreementParams>(MAKER(makeCharkhoneAgreementOverlay)),
        screen<ChooseDeckParams>(MAKER(makeChooseDeck), sample(R"({"mode": "quest"})")),
        screen<CollectionParams>(MAKER(makeCollection)),
        screen<ComboListParams>(MAKER(makeComboListScene)),
        overlay<CreditsParams>(MAKER(makeCreditsOverlay)),
        overlay<DailyRewardsParams>(MAKER(makeDailyRewardsOverlay)),
        screen<DebugParams>(MAKER(makeDebugScene)),
        screen<LaborParams>(MAKER(makeDepartmentofLabor)),
        overlay<DonateParams>(MAKER(makeDonateOverlay)),
        screen<EnhanceParams>(MAKER(makeEnhance), SAMPLE(sampleEnhance)),
        screen<EnhanceAnimationParams>(MAKER(makeEnhanceAnimationScene), SAMPLE(sampleEnhanceAnimation)),
        screen<EvolveParams>(MAKER(makeEvolve), SAMPLE(sampleEvolve)),
        screen<EvolveAnimationParams>(MAKER(makeEvolveAnimationScene), SAMPLE(sampleEvolveAnimation)),
        overlay<ExistingPlayerParams>(MAKER(makeExistingPlayerOverlay)),
        screen<GalleryParams>(MAKER(makeGallery)),
        screen<GalleryBattleParams>(MAKER(makeGalleryBattle)),
        screen<GalleryCardsParams>(MAKER(makeGalleryCards)),
        overlay<GalleryFormParams>(MAKER(makeGalleryForm)),
        screen<GalleryListParams>(MAKER(makeGalleryList)),
        screen<GalleryTabsParams>(MAKER(makeGalleryTabs)),
        overlay<GenderSelectParams>(MAKER(makeGenderSelectOverlay)),
        overlay<GetPhoneNumberParams>(MAKER(makeGetPhoneNumberOverlay)),
        screen<HelpParams>(MAKER(makeHelpScene)),
        screen<HeroEvolveAnimationParams>(MAKER(makeHeroEvolveAnimationScene), SAMPLE(sampleHeroEvolveAnimation)),
        screen<HeroEvolveParams>(MAKER(makeHeroEvolveScene), SAMPLE(sampleHeroEvolve)),
        screen<HeroParams>(MAKER(makeHeroScene)),
        screen<HomeParams>(MAKER(makeHome)),
        overlay<InviteInputParams>(MAKER(makeInviteInputOverlay)),
        overlay<ItemInfoParams>(MAKER(makeItemInfoOverlay), sample(R"({"itemId": 3})")),
        overlay<LadderDetailsParams>(MAKER(makeLadderDetailsView)),
        screen<LeagueParams>(MAKER(makeLeagueScene)),
        screen<LiveBattleParams>(MAKER(makeLiveBattle), SAMPLE(sampleLiveBattle)),
        screen<LiveBattleOutcomeParams>(MAKER(makeLiveBattleOutcome), SAMPLE(sampleLiveBattleOutcome)),
        screen<LoadingParams>(MAKER(makeLoading)),
        overlay<MedalParams>(MAKER(makeMedalOverlay), SAMPLE(sampleMedal)),
        screen<MessagesParams>(MAKER(makeMessages)),
        screen<MilitaryParams>(MAKER(makeMilitary)),
        overlay<MoodSelectParams>(MAKER(makeMoodSelectOverlay)),
        overlay<NewInstallParams>(MAKER(makeNewInstallOverlay)),
        overlay<NewProfileParams>(MAKER(makeNewProfileOverlay)),
        overlay<PaymentPhoneParams>(MAKER(makePaymentGetPhoneNumberOverlay)),
        overlay<PhoneNumberVerificationParams>(MAKER(makePhoneNumberVerificationOverlay),
                                               sample(R"({"mobileNumber": "09120000000"})")),
        overlay<ProfileParams>(MAKER(makeProfileOverlay), SAMPLE(sampleProfile)),
        screen<RankingsParams>(MAKER(makeRankingsScene)),
        screen<ReceivedParams>(MAKER(makeReceivedScene), SAMPLE(sampleReceivedScene)),
        overlay<RestoreGameParams>(MAKER(makeRestoreGameOverlay)),
        overlay<RewardCodeParams>(MAKER(makeRewardCodeOverlay)),
        screen<SampleParams>(MAKER(makeSample)),
        overlay<SetTextParams>(MAKER(makeSetTextOverlay), sample(R"({"titleText": "Real Name", "helpId": 34})")),
        overlay<SettingsParams>(MAKER(makeSettingsOverlay)),
        screen<ShopParams>(MAKER(makeShop)),
        screen<ShopAnimationParams>(MAKER(makeShopAnimationScene), SAMPLE(sampleShopAnimation)),
        screen<SocialParams>(MAKER(makeSocialScene)),
        screen<SplashParams>(MAKER(makeSplash)),
        overlay<StoryParams>(MAKER(makeStoryScene)),
        overlay<TraineesParams>(MAKER(makeTraineesOverlay)),
        overlay<TribeChiefMessageParams>(MAKER(makeTribeChiefMessageOverlay)),
        screen<TribeFinderParams>(MAKER(makeTribeFinderScene)),
        screen<TribeManagerParams>(MAKER(makeTribeManager)),
        screen<TutorialStartParams>(MAKER(makeTutorialStartScene)),
        overlay<VasSubscriptionParams>(MAKER(makeVasSubscriptionOverlay)),
        overlay<VitrinPromotionParams>(MAKER(makeVitrinPromotionOverlay)),
        overlay<WarningParams>(
            MAKER(makeWarningOverlay),
            sample(R"({"description": "Kiwi77", "image": "Shop/4. Gold Pack.png", "goldAmount": 1500})")),
        overlay<WheelOfFortuneParams>(
            MAKER(makeWheelOfFortuneView),
            sample(R"({"winnerBoxText": "15,000", "firstBoxText": "3,750", "secondBoxText": "12"})")),
        overlay<WithdrawParams>(MAKER(makeWithdrawOverlay)),
        screen<WorldMapParams>(MAKER(makeWorldMap)),
        overlay<SelectAvatarParams>(MAKER(makeSelectAvatarOverlay)),
        overlay<SibcheLoginParams>(MAKER(makeSibcheLoginOverlay)),
        overlay<SibchePurchaseParams>(MAKER(makeSibchePurchaseOverlay)),
        overlay<SibcheRegisterParams>(MAKER(makeSibcheRegisterOverlay)),
    };
}

// Compares the end of each path with a dot and the name. "Splash" becomes ".Splash", which
// "Scenes.Splash" ends with; "plash" finds nothing, since the dot forces a match of whole parts.
// Upper and lower case count as different. If two paths had the same last part, the earlier row
// would win.
std::string scenePathOf(const std::string& name)
{
    // The table is a temporary that lives until the loop ends, so the path is returned as a string
    // of its own and not as a reference into the row.
    for (const SceneRow& row : sceneTable())
        if (row.path.ends_with('.' + name))
            return row.path;
    // A whole path gets here too, as no path ends with a dot and itself. So does an unknown name,
    // which comes back unchanged: a result is no proof that the scene exists.
    return name;
}

// Uses only the path and the kind of the row. Its sample isn't filled in here, so a caller who
// wants it must call it and pass the outcome as the parameters.
void openScene(const SceneRow& row, SceneParams params)
{
    if (row.kind == SceneRow::Kind::Screen)
        scenes.gotoScene(row.path, std::move(params));
    else
        scenes.showOverlay(row.path, std::move(params));
}
