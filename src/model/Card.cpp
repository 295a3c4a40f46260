/*
 * Holds the catalogue of fruits and base cards and replaces its tables with the server's. The
 * first access fills it from the stored files, or from the built-in tables where a file is
 * missing, outdated or unreadable. An update reads the fruits and then the cards, and a table that
 * can be read goes into the catalogue and, untranslated, into its file. Names are text keys until
 * `named` puts them into the player's language, so each table passes through it once on its way
 * into the catalogue.
 */
#include "model/Card.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "platform/Platform.h"

namespace {

constexpr char unsoundExport[] = "Internal update failed";

// Works on its own copy, so the caller's table keeps its keys. The result must not come here
// again, since its names are no longer keys.
Table<Fruit> named(Table<Fruit> fruits)
{
    const TableTexts& texts = gameData.fruitTexts();
    for (auto& [id, fruit] : fruits) {
        fruit.name = texts[fruit.name];
        fruit.description = texts[fruit.description];
    }
    return fruits;
}

// "Almond 12" is the key "Almond" and the level 12. A key may have blanks of its own.
Table<BaseCard> named(Table<BaseCard> cards)
{
    const TableTexts& texts = gameData.fruitTexts();
    for (auto& [id, card] : cards) {
        // In "Almond 12" the last character that is no digit is the blank at 6, so the level
        // starts at 7: "Almond " is trimmed to the key and "12" remains. A name without digits
        // gives an empty level.
        const size_t levelStart = card.name.find_last_not_of("0123456789") + 1;
        const std::string key(trimmed(card.name.substr(0, levelStart)));
        card.name = concat(texts[key], " ", Language.adjustNumber(card.name.substr(levelStart)));
    }
    return cards;
}

template <class Row>
std::optional<Table<Row>> readStored(const char* fileName, std::string_view what, int currentVersion)
{
    const std::string path = platform.folders.documents + fileName;
    if (!fileExists(path)) {
        log(concat("local ", what, " file not found, using defaults"));
        return {};
    }
    const Json file = readJsonFile(path);
    // A file of the same version is still good: with 41 required, 41 is read and 40 ignored. A
    // file without a version counts as -1.
    auto table = file["version"].integer(-1) >= currentVersion ? readTable<Row>(file["data"]) : std::nullopt;
    log(table ? concat("reading ", what, " file") : concat("!!!!!!!!!!!!!!!!!!!!! Stored base ", what, " ignored"));
    return table;
}

// The export as it came, text keys and all, so that it serves in any language.
void store(const char* fileName, const Json& exported)
{
    // The version is that of the constants now in force, which the next start compares with its
    // own.
    writeFile(platform.folders.documents + fileName, Json{{"version", Constants.version}, {"data", exported}}.dump());
}

template <class Row>
void dump(const Table<Row>& table, std::string_view what, const char* fileName)
{
    if (!Log::_debugMode)
        return;
    log(concat("============================     Dumping ", what, " Data       ========================"));
    std::string text = concat("         Constant version: ", Constants.version, "\n");
    for (const auto& [id, row] : table) {
        // Kept in a variable so that it lives as long as the loop over its members.
        const Json fields = Json::from(row);
        for (const auto& [name, value] : fields.members())
            text += concat(id, ".", name, " :", value.isText() ? value.text() : value.dump(), "\n");
        text += "---- \n";
    }
    writeFile(platform.folders.documents + fileName, text);
    log("============================     End of dump         ========================");
}

} // namespace

CardModel::CardModel() : versionAtStart_(Constants.version)
{
    // The bound pointer obliges this object to stay where it is for as long as Constants may call
    // the function.
    Constants.updateCharacters = std::bind_front(&CardModel::updateCharacters, this);
}

const Catalogue& CardModel::catalogue()
{
    return loaded();
}

Catalogue& CardModel::loaded()
{
    if (catalogue_)
        return *catalogue_;
    Catalogue builtIn = Catalogue::builtIn();
    Catalogue& catalogue = catalogue_.emplace();
    auto fruits = readStored<Fruit>(Path_FruitsFile, "fruits", versionAtStart_);
    auto cards = readStored<BaseCard>(Path_CardsFile, "cards", versionAtStart_);

    // Built-in cards go by the built-in fruits, whose levels they fill; the server's cards go by the server's.
    catalogue.fruits = named(cards && fruits ? *fruits : builtIn.fruits);
    // The fruits must be in place by now, as the cards are set up by them. With stored cards but
    // no stored fruits, the built-in fruits serve.
    catalogue.setBaseCards(named(std::move(cards ? *cards : builtIn.baseCards)));
    // Stored fruits without stored cards come in only after the built-in cards have been set up.
    // Moving the cards out above doesn't empty the optional, so this test still tells whether a
    // file was read.
    if (fruits && !cards)
        catalogue.fruits = named(std::move(*fruits));
    return catalogue;
}

std::optional<std::string> CardModel::categoryOfCards(FruitCategory category)
{
    switch (category) {
    case FruitCategory::Regular: return "";
    case FruitCategory::Special: return Language["Bundle Christmas Category"];
    case FruitCategory::Monster: return Language["Bundle Monster Category"];
    case FruitCategory::Crystal: return Language["Bundle Crystal Category"];
    default: return {};
    }
}

void CardModel::updateFruit(Action onSuccess, FailureCallback onFailure)
{
    const auto take = [=, this](const Json& data) {
        auto fruits = readTable<Fruit>(data);
        // An export that can't be read leaves both the catalogue and the file as they were.
        if (!fruits)
            return callIfSet(onFailure, Failure{unsoundExport});
        loaded().fruits = named(std::move(*fruits));
        store(Path_FruitsFile, data);
        callIfSet(onSuccess);
    };
    network.request({.path = API_FruitsExport, .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

void CardModel::updateCards(Action onSuccess, FailureCallback onFailure)
{
    if (!Constants.isNeedToUpdateCards)
        return callIfSet(onSuccess);
    network.plainNetworkRequest({.url = Constants.API_Path + API_CardsExport}, [=, this](const HttpReply& reply) {
        if (!reply.isOk())
            return callIfSet(onFailure, Failure{"Network error"});
        // A body that is no JSON becomes an empty value, so the check of the table below deals
        // with it too.
        const Json exported = Json::parse(reply.response).value_or(Json());
        auto cards = readTable<BaseCard>(exported["data"]);
        if (!cards)
            return callIfSet(onFailure, Failure{unsoundExport});
        loaded().setBaseCards(named(std::move(*cards)));
        // Only the inner table is stored, because `store` wraps it in a "data" field of its own,
        // where readStored looks for it.
        store(Path_CardsFile, exported["data"]);
        callIfSet(onSuccess);
    });
}

void CardModel::updateCharacters(Action onSuccess, FailureCallback onFailure)
{
    // The cards wait for the fruits by which they are set up. If the fruits fail, the cards aren't
    // fetched and the failure is reported once.
    updateFruit([=, this] { updateCards(onSuccess, onFailure); }, onFailure);
}

void CardModel::dumpFruits()
{
    // Lists the catalogue's rows, so the names appear translated and not as keys.
    dump(allFruits(), "Fruit", "fruitDump.txt");
}

void CardModel::dumpCards()
{
    dump(baseCards(), "Card", "cardDump.txt");
}
