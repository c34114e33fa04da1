/*
 * Declares the engine's types by name, so that headers which merely refer to them by pointer or
 * reference need not include their definitions and can't end up including each other in a circle.
 */
#pragma once

#include "base/forward.h"

namespace velkor {
class AnchoredRectangle;
class Animator;
class AudioClip;
class BoxCollider;
class Button;
class Camera;
class Components;
class Device;
struct DeviceInfo;
class Drawing;
class DrawList;
class FrameLoop;
class GameObject;
class Graphics;
class Input;
class InputGate;
class InputText;
class Renderer;
class Resources;
class Scene;
struct Screen;
class ScrollRectangle;
class SpriteRenderer;
class Template;
class Text;
class TextureLoader;
class Toggle;
struct Touch;
class Tween;
}  // namespace velkor

namespace velkor::detail {
class ObjectCopier;
struct Sound;
}  // namespace velkor::detail
