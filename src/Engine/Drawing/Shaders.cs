/*
 * Holds the GLSL text that ShaderProgram compiles, as pairs of vertex and pixel code.
 * ShaderProgram puts the #version line and one #define in front of both texts, so neither brings a
 * #version of its own, and the #ifdef words here are what its variant selects. What the vertex
 * code declares as out, the pixel code of the same pair takes as in, so such names and types
 * change on both sides together. Uniforms are found by their names as strings, which no compiler
 * checks against the callers. The text is sent as ASCII, so other characters would be lost.
 */
namespace Oxnyl.Engine;

/// <summary>What the window's <see cref="ShaderProgram"/>s are made of: pictures, the seabed and solids.</summary>
static class Shaders
{
    /// <summary>
    /// The vector stands to the left of the matrix because System.Numerics treats points as rows,
    /// with the translation in the last one; the other order would apply the transposed matrix. The
    /// positions are already in world space, so no object matrix is applied here.
    /// </summary>
    public const string Vertex = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        out vec2 texturePoint; out vec4 tint;
        uniform mat4 viewProjection;
        void main() {
            texturePoint = uv;
            tint = color;
            gl_Position = vec4(position, 1.0) * viewProjection;
        }
        """;

    /// <summary>With PLAIN for colours without a picture.</summary>
    public const string Pixel = """
        in vec2 texturePoint; in vec4 tint;
        out vec4 result;
        uniform sampler2D picture;
        void main() {
        #ifdef PLAIN
            result = tint;
        #else
            result = texture(picture, texturePoint) * tint;
        #endif
        }
        """;

    /// <summary>
    /// The net is looked up twice, so that its pattern does not visibly slide as one sheet: the
    /// second copy has its axes swapped, is about 1.3 times as large (1 / 0.77) and drifts the
    /// opposite way. At uv (1, 1) and time 0 the points are near (2.2, 1.75) and (1.35, 1.69), so
    /// the net has to repeat beyond 1. The uv goes on unwrapped, since wrapping at the corners
    /// would run the picture backwards across a seam; the pixel code takes the fraction. Only
    /// color.rgb is passed on, so alpha has no effect here.
    /// </summary>
    public const string SeabedVertex = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        out vec2 texturePoint; out vec4 netPoints; out vec3 tint;
        uniform mat4 viewProjection;
        uniform float time;
        void main() {
            texturePoint = uv;
            tint = color.rgb;
            vec2 p = uv * vec2(2.2, 1.75);
            netPoints = vec4(p + time * vec2(0.011, 0.007), p.yx * 0.77 - time * vec2(0.006, 0.010))
                + 0.022 * sin(p.yxxy * vec4(4.1, 3.3, 3.7, 4.7) + time * vec4(0.7, 0.9, -0.8, 0.6));
            gl_Position = vec4(position, 1.0) * viewProjection;
        }
        """;

    /// <summary>
    /// Ground and light in one go: a processor that draws pays for each coat over the whole window. With STILL where the picture is the ground as it lies in
    /// the window.
    /// </summary>
    public const string SeabedPixel = """
        in vec2 texturePoint; in vec4 netPoints; in vec3 tint;
        out vec4 result;
        uniform sampler2D picture;
        uniform sampler2D net;
        void main() {
            float a = texture(net, netPoints.xy).r, b = texture(net, netPoints.zw).r;
        #ifdef STILL
            vec3 ground = texelFetch(picture, ivec2(gl_FragCoord.xy), 0).rgb;
        #else
            vec3 ground = texture(picture, vec2(fract(texturePoint.x), texturePoint.y)).rgb;
        #endif
            result = vec4(ground + tint * (0.6 * a + 0.3 * b + 1.6 * a * b), 1.0);
        }
        """;

    /// <summary>
    /// MeshLook fills look in order, so its layout and the 11 here and in SolidPixel must agree.
    /// Entries 0 to 3 are the object's axes and origin. At the nose along is 0 and reach 0.10; one
    /// body length behind, 1 and 1.10. The slope is the derivative of bend by z, so 4.2 and 0.10
    /// must change in both. A part.y above 0 pushes the corner out along its normal and leaves it
    /// unlit. Colours leave multiplied by alpha: with alpha 0.5 and look[7].a 0.25, own is 0.375
    /// and look[7].rgb counts 0.125. The unbent place keeps the grains fixed to the body.
    /// </summary>
    public const string SolidVertex = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec2 uv;
        layout(location = 3) in vec4 color;
        layout(location = 4) in vec2 part;
        out vec2 texturePoint; out vec4 coat; out vec3 shine; out vec3 place;
        uniform mat4 viewProjection;
        uniform vec4 look[11];
        void main() {
            vec4 motion = look[4]; vec4 body = look[5];
            vec3 p = position + normal * part.y;
            // The body bends in a wave that runs from nose to tail and grows on the way.
            float along = clamp((body.x - position.z) / body.y, 0.0, 1.3);
            float angle = motion.x - along * 4.2;
            float reach = 0.10 + along * along;
            float bend = motion.y * body.y * reach * sin(angle);
            float slope = -motion.y * (2.0 * along * sin(angle) - 4.2 * reach * cos(angle));
            vec3 bent = vec3(bend + p.x, p.y + part.x * motion.z * sin(motion.x * 0.9 - along * 3.0), p.z - slope * p.x);
            bent.xz += vec2(1.0, 0.6) * motion.w * position.y * position.y * sin(motion.x * 0.5 + position.y * 1.3 + position.x);
            vec3 n = vec3(normal.x + slope * normal.z, normal.y, normal.z - slope * normal.x);
            vec3 world = look[0].xyz * bent.x + look[1].xyz * bent.y + look[2].xyz * bent.z + look[3].xyz;
            // The line lies farther off than what it surrounds, or specks of it would show where two pieces meet.
            world -= look[9].xyz * part.y * length(look[1].xyz) * 0.8;
            n = normalize(look[0].xyz * n.x + look[1].xyz * n.y + look[2].xyz * n.z);
            // Light is worked out here and not for each pixel: a processor that draws has far fewer corners than pixels.
            vec3 shade = vec3(1.0);
            shine = vec3(0.0);
            if (part.y <= 0.0) {
                float light = smoothstep(-0.35, 0.25, dot(n, look[8].xyz));
                shade = mix(vec3(0.58, 0.60, 0.80), vec3(1.06, 1.05, 1.0), light);
                float gloss = smoothstep(0.90, 0.97, dot(n, normalize(look[8].xyz + look[9].xyz))) * look[5].w;
                float rim = pow(1.0 - max(dot(n, look[9].xyz), 0.0), 3.0) * max(n.y, 0.0);
                shine = vec3(gloss * 0.42) + rim * vec3(0.10, 0.22, 0.28);
            }
            float alpha = color.a * look[6].a;
            float own = alpha * (1.0 - look[7].a);
            coat = vec4(color.rgb * look[6].rgb * shade * own, alpha);
            shine = shine * own + look[7].rgb * look[7].a * alpha;
            texturePoint = uv;
            place = position;
            gl_Position = vec4(world, 1.0) * viewProjection;
            gl_Position.z = gl_Position.z * look[10].x + look[10].y * gl_Position.w;
        }
        """;

    /// <summary>
    /// With DISSOLVES for solids that fade into grains, with PLAIN for those without a skin, the dearest part of a pixel where a processor draws. These have
    /// programs of their own, as it works out both sides of every branch.
    /// </summary>
    public const string SolidPixel = """
        in vec2 texturePoint; in vec4 coat; in vec3 shine; in vec3 place;
        out vec4 result;
        uniform sampler2D picture;
        uniform vec4 look[11];
        void main() {
        #ifdef PLAIN
            result = vec4(coat.rgb + shine, coat.a);
        #else
            result = vec4(texture(picture, texturePoint).rgb * coat.rgb + shine, coat.a);
        #endif
        #ifdef DISSOLVES
            vec3 cell = place * (14.0 / look[5].y);
            float grain = 0.5 + 0.25 * (sin(cell.x * 2.1 + cell.y * 1.3) * cos(cell.z * 1.7) + sin(cell.z * 3.1 + cell.x) * cos(cell.y * 2.9 + cell.z));
            float left = grain - look[5].z * 1.1 + 0.05;
            if (left < 0.0) discard;
            result.rgb += (1.0 - smoothstep(0.0, 0.12, left)) * vec3(1.0, 0.85, 0.35) * coat.a;
        #endif
        }
        """;
}
