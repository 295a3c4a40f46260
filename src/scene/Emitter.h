#pragma once

#include "base/Fields.h"
#include "scene/DisplayObject.h"

struct Picture;

// A particle effect as art/FORMATS.md describes it. Ranges are a lowest and a highest value; times are in seconds.
struct EmitterParams {
    using Pair = std::vector<double>;

    std::string picture{};
    int max = 0;
    double rate = 0;
    double duration = -1;
    Pair life{}, area{}, angle{}, speed{}, gravity{}, spin{}, startSize{}, endSize{};
    std::vector<std::vector<double>> startColours{};
    double endAlpha = 0;
    bool glow = false;

    // By its file in the art folder: "Effects/smoke.json".
    static EmitterParams load(const std::string& name);

    void fields(Fields& f);
};

// Sends out particles once it is started. They move in its own coordinates, and stand still while it isn't showing.
class Emitter : public DisplayObject {
public:
    explicit Emitter(EmitterParams params);

    // May be changed while it runs.
    EmitterParams emitterParams;

    // Starts, or goes on after a pause.
    void start();
    // Freezes the particles.
    void pause() { running_.renew(); }
    // Sends out no more; those under way live to their end.
    void stop() { isEmitting_ = false; }
    // Lets this many seconds pass at once, so that snow is already falling when the screen opens.
    void warmUp(double seconds);

    int particleCount() const { return int(particles_.size()); }
    // When it has stopped and the last particle is gone.
    Action onFinished;

    Rect localBounds() const override { return {}; }
    void paint(Painter& painter) const override;
    bool covers(Point) const override { return false; }

private:
    struct Particle {
        Point position;
        Point velocity;
        double spin;
        double startSize;
        double endSize;
        Color color;
        double lifeTime;
        double age = 0;
    };

    void advance(double seconds);
    Particle newParticle() const;

    const Picture* picture_;
    std::vector<Particle> particles_;
    bool isEmitting_ = false;
    double age_ = 0;
    // Particles that are due, with their fraction.
    double owed_ = 0;
    Life running_{life};
};
