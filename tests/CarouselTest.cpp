/*
 * Drives a carousel of numbered boxes with taps, direct calls and passing time, and checks which
 * item is shown, how the arrows look and which item hears a touch. The fixture builds the view,
 * and the callbacks of each item write its id into lists that the tests compare afterwards, so the
 * order of events counts too. An arrow has alpha 1 where a further item follows on its side and
 * 0.5 where none does.
 */
#include "core/Language.h"
#include "scene/Shape.h"
#include "tests/TestGame.h"
#include "ui/ZNCarouselView.h"

#include <gtest/gtest.h>

namespace {

class Carousel : public testing::Test {
protected:
    // Item n is a box that is 20 n wide.
    ZNCarouselView& make(const std::vector<int>& ids, int activeID = 1)
    {
        ZNCarouselView::Options options{.activeID = activeID, .id = "boxes"};
        for (const int id : ids)
            options.contents.push_back({.id = id,
                                        .addView =
                                            [id](Group& view) {
                                                view.add<Shape>({}, {.size = {20.0 * id, 30}, .id = concat("box", id)});
                                            },
                                        .touchCallback = [this, id] { touched.push_back(id); },
                                        .actionCallback = [this, id] { shown.push_back(id); }});
        return stage.sceneLayer.add<ZNCarouselView>(stage.centre(), options);
    }

    static std::pair<double, double> arrowAlphas(const ZNCarouselView& carousel)
    {
        return {carousel.leftArrow->alpha, carousel.rightArrow->alpha};
    }

    // The callbacks made above write into these lists, which are declared before the game and so
    // are destroyed after it.
    std::vector<int> shown;
    std::vector<int> touched;
    TestGame game;
};

} // namespace

TEST_F(Carousel, StepsByIdAndStopsAtItsEnds)
{
    auto& carousel = make({3, 1, 5, 2});
    EXPECT_EQ(carousel.rightArrow->x, 30 + 15 + 30);
    EXPECT_EQ(arrowAlphas(carousel), std::pair(0.5, 1.0));
    game.tap("boxes.right");
    EXPECT_EQ(arrowAlphas(carousel), std::pair(1.0, 1.0));
    game.tap("boxes.right");
    // The second tap has reached 3. There is no item 4, so this step changes nothing and adds
    // nothing to shown, and 5 stays out of reach although it is in the list.
    carousel.gotoNextView();
    EXPECT_EQ(arrowAlphas(carousel), std::pair(1.0, 0.5));
    game.tap("boxes.left");
    game.advance(400);

    EXPECT_EQ(shown, (std::vector{1, 2, 3, 2}));
    // The children lie in the order of their ids, not of the list, so child 0 is item 1 although
    // the list began with 3.
    for (const int id : {1, 2, 3})
        EXPECT_EQ(carousel.child(id - 1).alpha, id == 2 ? 1 : 0) << id;
}

TEST_F(Carousel, InPersianTheNextItemIsOnTheLeft)
{
    Language.lang = "fa";
    auto& carousel = make({1, 2});
    EXPECT_EQ(arrowAlphas(carousel), std::pair(1.0, 0.5));
    game.tap("boxes.left");
    EXPECT_EQ(carousel.currentViewID(), 2);
    EXPECT_EQ(arrowAlphas(carousel), std::pair(0.5, 1.0));
}

TEST_F(Carousel, OnlyTheShownItemHearsTouchesEvenWhileAnotherFades)
{
    auto& carousel = make({1, 2}, 2);
    carousel.gotoPreviousView();
    // After 30 ms item 2 is still fading out over item 1, and if it went on listening, touched
    // would hold a 2.
    game.advance(30);
    game.tapAt(stage.centre());
    EXPECT_EQ(touched, std::vector{1});
}

TEST_F(Carousel, DisabledArrowsLookTheSameUntilTheyAreUpdated)
{
    auto& carousel = make({1, 2});
    // Disabling leaves the alpha at 1, so only the tap without effect gives it away, until
    // updateArrows() lets the arrow work again.
    carousel.setDisable();
    game.tapAt(carousel.rightArrow->localToContent());
    EXPECT_EQ(std::pair(carousel.currentViewID(), carousel.rightArrow->alpha), std::pair(1, 1.0));
    carousel.updateArrows();
    game.tap("boxes.right");
    EXPECT_EQ(carousel.currentViewID(), 2);
    EXPECT_EQ(arrowAlphas(make({1})), std::pair(0.5, 0.5));
}
