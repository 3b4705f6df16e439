// Draws a quad of the picture with one of the four filters, or blurs it. Each of these is a shader of its own, made with its
// name defined: software that stands in for a graphics card executes every branch of one. It would also blur for each pixel
// of the screen, so that is done once for a small picture, which the sides then show.
//
// The samplers choose the mip level, and there are no calls and no loops: not every compiler that stands behind
// d3dcompiler_47.dll knows more.
#pragma once

constexpr int blurred_mip_level = 3;

constexpr char direct3d_shader[] = R"hlsl(
Texture2D tex : register(t0);
SamplerState sl : register(s0); // linear
SamplerState sp : register(s1); // the nearest texel
SamplerState sb : register(s2); // linear, on the mip level of the blur

cbuffer C : register(b0) {
    float4 rect; // left, top, right, bottom in clip space
    float4 src;  // size of the texture, and of the quad in pixels of the screen
    float4 prm;  // mip level of the blur, its brightness
    float4 uvx;  // left, top, width, height of the part of the texture
};

struct VO {
    float4 position : SV_Position;
    float2 uv : TEXCOORD0;
};

VO vsmain(uint id : SV_VertexID) {
    float2 corner = float2(id & 1, id >> 1);
    VO o;
    o.position = float4(lerp(rect.xy, rect.zw, corner), 0, 1);
    o.uv = uvx.xy + corner * uvx.zw;
    return o;
}

float4 psmain(VO i) : SV_Target {
    const float e = 2.718281828;
    float2 size = src.xy;
    float2 texel = i.uv * size;

#ifdef BLUR
    // A bell curve over 5 x 5 texels.
    float w1 = pow(e, -0.25), w2 = pow(e, -1);
    float sum = 1 + 2 * w1 + 2 * w2;
    float2 spacing = pow(2, prm.x) / size;
    #define TAP_ROW(y) (tex.Sample(sb, i.uv + float2(0, y) * spacing) + \
                        tex.Sample(sb, i.uv + float2(-1, y) * spacing) * w1 + \
                        tex.Sample(sb, i.uv + float2(1, y) * spacing) * w1 + \
                        tex.Sample(sb, i.uv + float2(-2, y) * spacing) * w2 + \
                        tex.Sample(sb, i.uv + float2(2, y) * spacing) * w2).rgb
    float3 colour = TAP_ROW(0) + (TAP_ROW(-1) + TAP_ROW(1)) * w1 + (TAP_ROW(-2) + TAP_ROW(2)) * w2;
    colour *= prm.y / (sum * sum);

#elif defined(SHARP) || defined(CRT)
    float from_line = texel.y - floor(texel.y) - 0.5;
    #ifdef CRT
    texel.y -= from_line;
    #endif

    // Every texel is as large as whole pixels of the screen allow; only the seam to the next one is interpolated.
    float2 whole = max(floor(src.zw / size), 1);
    float2 flat_part = 0.5 - 0.5 / whole;
    float2 from_centre = texel - floor(texel) - 0.5;
    float2 in_texel = (from_centre - clamp(from_centre, -flat_part, flat_part)) * whole + 0.5;
    float3 colour = tex.Sample(sl, (floor(texel) + in_texel) / size).rgb;

    #ifdef CRT
    // Scanlines that bright colours widen, behind a mask of coloured columns. Both need room: they come in from 2.5
    // pixels of the screen a line on, and are complete at 6.5.
    float strength = saturate((src.w / size.y - 2.5) / 4);
    float width = lerp(6, 2.5, dot(colour, float3(0.3, 0.6, 0.1)));
    float beam = pow(e, -from_line * from_line * width * 4);
    float3 mask = 1 - 0.15 * min(abs(int(i.position.x) % 3 - float3(0, 1, 2)), 1);
    colour *= lerp(1, 1.35 * beam, strength) * lerp(1, mask, strength) * lerp(1, 1.1, strength);
    #endif

#elif defined(SMOOTH)
    // Catmull-Rom. The two middle taps of each axis are one, since the sampler interpolates between them.
    float2 centre = floor(texel - 0.5) + 0.5;
    float2 g = texel - centre;
    float2 w0 = g * (-0.5 + g * (1 - 0.5 * g));
    float2 w1 = 1 + g * g * (-2.5 + 1.5 * g);
    float2 w2 = g * (0.5 + g * (2 - 1.5 * g));
    float2 w3 = g * g * (-0.5 + 0.5 * g);
    float2 w12 = w1 + w2;
    float2 t0 = (centre - 1) / size, t12 = (centre + w2 / w12) / size, t3 = (centre + 2) / size;
    #define CUBIC_ROW(y) (tex.Sample(sl, float2(t0.x, y)) * w0.x + tex.Sample(sl, float2(t12.x, y)) * w12.x + \
                          tex.Sample(sl, float2(t3.x, y)) * w3.x).rgb
    float3 colour = CUBIC_ROW(t0.y) * w0.y + CUBIC_ROW(t12.y) * w12.y + CUBIC_ROW(t3.y) * w3.y;

#elif defined(SIDE)
    float3 colour = tex.Sample(sl, i.uv).rgb;

#else
    float3 colour = tex.Sample(sp, i.uv).rgb;
#endif
    return float4(saturate(colour), 1);
}
)hlsl";
