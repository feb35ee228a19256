// Particle effects: many small moving pictures, such as sparks, bubbles or stars. A text file
// describes their movement and appearance (docs/animations.md). The defaults, which are also used
// if the file is missing, are a short burst of golden sparks.
#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"
#include "engine/node/Node.h"

class Particles : public Node {
 public:
  explicit Particles(std::string_view name);  // x.plist and plain x mean x.particles

  // See Effect::emissionSeconds.
  void setEmissionSeconds(double seconds) { effect_.emissionSeconds = seconds; }
  void setRemovedWhenDone(bool isRemoved) { isRemovedWhenDone_ = isRemoved; }

  std::string describeSelf() const override { return name_; }

  struct Range {
    float low, high;
  };
  struct Effect {  // points, seconds and degrees; 0 is right, 90 is up
    Ref<Picture> picture;
    bool isGlowing = false;
    double emissionSeconds = 0.2;  // how long the effect creates particles; below 0: without end
    float particlesPerSecond = 150;
    Range lifetime{0.4f, 0.8f};        // how long each particle is visible
    Range startX{0, 0}, startY{0, 0};  // where they appear, relative to the node
    Range direction{0, 360}, speed{60, 240};
    float gravity = 120;  // downward acceleration
    Range rotationSpeed{0, 0};
    Range size{16, 32}, endSize{2, 8};
    Color color{255, 215, 94}, endColor{255, 140, 40, 0};
  };

 protected:
  void onEnter() override;
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override { return make<Particles>(*this); }

 private:
  struct Particle {
    Vec2 position, velocity;
    float age, lifetime, size, endSize, rotation, rotationSpeed;
  };
  void update(double seconds);
  void addParticle();

  std::string name_;
  Effect effect_;
  std::vector<Particle> particles_;
  std::vector<Vertex> vertices_;  // kept, so that a frame needs no new memory
  std::vector<int> indices_;
  double effectAge_ = 0;
  float particlesDue_ = 0;  // number of particles to create; the fraction remains for later
  bool isRemovedWhenDone_ = false;
};
