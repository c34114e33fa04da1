/*
 * Builds the GLSL programs of the built-in shaders and keeps each once it is linked. `Get` picks a
 * place in `programs_` and, if that is empty, joins a head of version and defines with the shared
 * vertex shader and a fragment main. `Link` compiles both, assigns the samplers and looks up the
 * other uniforms, while `CompileNext` does this ahead of need. All of it needs a current OpenGL
 * context, and a newly linked program is left in use.
 */
#include "engine/draw/gl/gl_shaders.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <stdexcept>

namespace velkor {
namespace {

// Software drawing has a fast way for simple shaders: only in full precision, and only with the colour as the first
// output does it show the right one.
constexpr const char* kVertexShader = R"(
uniform mat4 worldToClip;
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in uint slot;
out vec4 tone;
out vec2 texturePlace;
flat out uint textureSlot;
#ifdef LIGHT
uniform vec4 lightU, lightV;
out vec2 lightPlace;
#endif
void main() {
  gl_Position = worldToClip * vec4(position, 1.0);
  texturePlace = uv;
  tone = color;
  textureSlot = slot;
#ifdef LIGHT
  vec4 place = vec4(position, 1.0);
  lightPlace = vec2(dot(lightU, place), dot(lightV, place));
#endif
}
)";

// `TEXTURES` comes from the head that `Get` writes. The inputs must match the vertex shader's
// outputs by name and type; the slot is `flat` because whole numbers can't be interpolated.
constexpr const char* kFragmentHead = R"(
precision highp float;
precision highp sampler2D;
uniform sampler2D textures[TEXTURES];
in vec4 tone;
in vec2 texturePlace;
flat in uint textureSlot;
out vec4 pixel;
)";

// Samplers can't be picked by a varying number, so the texture is looked for among them.
std::string PlainMain(int textures) {
  if (textures == 1) return "void main() { pixel = texture(textures[0], texturePlace) * tone; }";
  std::string main = "void main() {\n  vec4 texel;\n  switch (textureSlot) {\n";
  for (int i = 0; i < textures; ++i) {
    // The last texture is the default, so that `texel` gets a value on every path: three textures
    // give `case 0u`, `case 1u` and `default`.
    std::string label = i + 1 < textures ? fmt::format("case {}u", i) : "default";
    main += fmt::format("    {}: texel = texture(textures[{}], texturePlace); break;\n", label, i);
  }
  return main + "  }\n  pixel = texel * tone;\n}\n";
}

// Leaves out `tone`, which changes nothing only while every vertex is opaque white.
constexpr const char* kWhiteMain = "void main() { pixel = texture(textures[0], texturePlace); }";

// The weights add up to 1, so grey stays as it is. The colours come multiplied by alpha, and the
// result stays so, since mixing scales with them.
constexpr const char* kGreyMain = R"(
uniform float amount;
void main() {
  vec4 color = texture(textures[0], texturePlace) * tone;
  pixel = vec4(mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), amount), color.a);
}
)";

// Turns the colour about the grey axis.
constexpr const char* kHueMain = R"(
uniform float hue;
void main() {
  vec4 color = texture(textures[0], texturePlace) * tone;
  const vec3 grey = vec3(0.57735);
  float c = cos(hue), s = sin(hue);
  vec3 turned = color.rgb * c + cross(grey, color.rgb) * s + grey * dot(grey, color.rgb) * (1.0 - c);
  pixel = vec4(clamp(turned, 0.0, color.a), color.a);
}
)";

// Light falls only on opaque texels.
constexpr const char* kSweepMain = R"(
uniform sampler2D light;
uniform vec4 tint;
uniform float amount;
in vec2 lightPlace;
void main() {
  vec4 color = texture(textures[0], texturePlace) * tone;
  vec4 glint = texture(light, lightPlace);
  pixel = vec4(color.rgb + glint.rgb * tint.rgb * (tint.a * amount * color.a), color.a);
}
)";

// Doesn't ask whether compiling worked: a shader that failed makes linking fail too, and `Link`
// then throws.
unsigned Compile(unsigned kind, const std::string& text) {
  unsigned shader = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  return shader;
}

GlProgram Link(const std::string& head, const std::string& vertex, const std::string& fragment, int textures) {
  GlProgram program;
  program.id = glCreateProgram();
  for (const auto& [kind, text] : {std::pair(GL_VERTEX_SHADER, vertex), std::pair(GL_FRAGMENT_SHADER, fragment)}) {
    // The head goes first because `#version` has to open the text.
    unsigned shader = Compile(kind, head + text);
    glAttachShader(program.id, shader);
    // Only marks the shader for deletion; it lives on while the program it is attached to does.
    glDeleteShader(shader);
  }
  glLinkProgram(program.id);
  int isLinked = 0;
  glGetProgramiv(program.id, GL_LINK_STATUS, &isLinked);
  if (!isLinked) {
    char log[1000] = "";
    glGetProgramInfoLog(program.id, sizeof log, nullptr, log);
    throw std::runtime_error(fmt::format("A shader doesn't work on this device: {}", log));
  }

  // `glUniform1i` sets values of the program in use, so this has to come first.
  glUseProgram(program.id);
  for (int i = 0; i < textures; ++i) {
    glUniform1i(glGetUniformLocation(program.id, fmt::format("textures[{}]", i).c_str()), i);
  }
  // Unit 1 is free for the light because `Sweep` has just one other texture, on unit 0. In
  // programs without a light the place is -1, which OpenGL ignores.
  glUniform1i(glGetUniformLocation(program.id, "light"), 1);
  auto place = [&program](const char* name) { return glGetUniformLocation(program.id, name); };
  program.worldToClip = place("worldToClip");
  program.amount = place("amount");
  program.hue = place("hue");
  program.tint = place("tint");
  program.lightU = place("lightU");
  program.lightV = place("lightV");
  return program;
}

}  // namespace

const GlProgram& GlShaders::Get(Shader shader, bool usesOneTexture, bool isWhite) {
  bool takesSeveral = shader == Shader::Plain && !usesOneTexture;
  // Being white counts only for the plain shader with one texture; elsewhere the wish is dropped
  // and the colours are used.
  isWhite &= shader == Shader::Plain && usesOneTexture;
  // The shader's number is its place, so `Sweep` is at 3. Plain with several textures is at 4, and
  // white at 5.
  std::optional<GlProgram>& program = programs_[takesSeveral ? kShaders
                                                : isWhite    ? kShaders + 1
                                                             : static_cast<size_t>(shader)];
  if (program) return *program;

  // One program with the full number of samplers serves every call with several textures, however
  // many it has.
  int textures = takesSeveral ? DrawList::kMostTextures : 1;
  std::string main;
  switch (shader) {
    case Shader::Plain:
      main = isWhite ? kWhiteMain : PlainMain(textures);
      break;
    case Shader::Grey:
      main = kGreyMain;
      break;
    case Shader::Hue:
      main = kHueMain;
      break;
    case Shader::Sweep:
      main = kSweepMain;
      break;
  }
  std::string head = fmt::format("#version 300 es\n#define TEXTURES {}\n{}", textures,
                                 shader == Shader::Sweep ? "#define LIGHT\n" : "");
  // Filled only once linking has succeeded: if `Link` throws, the place stays empty and the next
  // call tries again.
  return program.emplace(Link(head, kVertexShader, kFragmentHead + main, textures));
}

void GlShaders::CompileNext() {
  for (Shader shader : EnumValues<Shader>()) {
    if (!programs_[static_cast<size_t>(shader)]) {
      // Returns after one, so that a single frame doesn't bear the wait for all. The two extra
      // plain programs aren't covered and are compiled when first asked for.
      Get(shader, true, false);
      return;
    }
  }
}

}  // namespace velkor
