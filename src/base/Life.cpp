/*
 * A life shares its Span with its watches; a span is alive only while its outer ones are.
 */
#include "base/Life.h"

struct Life::Span {
    bool ended = false;
    std::shared_ptr<const Span> outer;

    bool isAlive() const { return !ended && (!outer || outer->isAlive()); }
};

bool Life::Watch::isAlive() const
{
    return span_ && span_->isAlive();
}

Life::Life()
{
    renew();
}

Life::Life(Life& outer) : outer_(&outer)
{
    renew();
}

Life::~Life()
{
    end();
}

bool Life::isAlive() const
{
    return span_->isAlive();
}

Life::Watch Life::watch() const
{
    return Watch(span_);
}

void Life::end()
{
    span_->ended = true;
}

void Life::renew()
{
    // Old watches keep the ended span, so renewing never revives them.
    if (span_)
        end();
    span_ = std::make_shared<Span>(Span{.outer = outer_ ? outer_->span_ : nullptr});
}
