// Shows pictures by Direct3D 11: a texture with all its smaller versions, and quads that the shader fills from it.
#include <d3d11.h>
#include <d3dcompiler.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <memory>
#include <utility>

#include "frontend/platform/window.h"
#include "frontend/platform/windows/com_pointer.h"
#include "frontend/platform/windows/direct3d_shader.h"
#include "frontend/platform/windows/game_window.h"
#include "frontend/settings.h"
#include "runtime/machine/log.h"

// One for each filter, in the order of the settings, and two for the sides.
constexpr const char *shader_names[] = {"SHARP", "SMOOTH", "CRT", "NEAREST", "BLUR", "SIDE"};
// Places in shader_names, and so in pixel_shaders. A filter's number is used as such a place
// without conversion, 2 being CRT for instance, so a new filter has to stand before BLUR and these
// two numbers have to move with it.
constexpr int blur_shader = 4, side_shader = 5;

struct canvas {
    window_size size = {};
    com_pointer<ID3D11RenderTargetView> view;
};

struct direct3d_presenter {
    com_pointer<ID3D11Device> device;
    com_pointer<ID3D11DeviceContext> context;
    com_pointer<IDXGISwapChain> swap_chain;
    canvas back_buffer;

    com_pointer<ID3D11VertexShader> vertex_shader;
    com_pointer<ID3D11PixelShader> pixel_shaders[std::size(shader_names)];
    com_pointer<ID3D11Buffer> constants;
    com_pointer<ID3D11SamplerState> linear, nearest, linear_and_blurred;

    com_pointer<ID3D11Texture2D> texture;
    com_pointer<ID3D11ShaderResourceView> texture_view, blurred_view;
    // 0 x 0 matches no real picture, so the first one makes show() create the textures.
    window_size texture_size = {};
    canvas blurred; // once a picture, and as small as it can be
};

// Until it fails or the program ends, which its threads must not outlive.
static std::unique_ptr<direct3d_presenter> presenter;

// ---- start

static HRESULT create_device(direct3d_presenter &d3d) {
    DXGI_SWAP_CHAIN_DESC chain = {};
    chain.BufferDesc.Width = d3d.back_buffer.size.width;
    chain.BufferDesc.Height = d3d.back_buffer.size.height;
    chain.BufferDesc.Format = DXGI_FORMAT_B8G8R8A8_UNORM;
    chain.SampleDesc.Count = 1;
    chain.BufferUsage = DXGI_USAGE_RENDER_TARGET_OUTPUT;
    chain.BufferCount = 2;
    chain.OutputWindow = game_window;
    chain.Windowed = true;
    chain.SwapEffect = DXGI_SWAP_EFFECT_FLIP_DISCARD;
    const auto create = [&] {
        constexpr D3D_FEATURE_LEVEL levels[] = {D3D_FEATURE_LEVEL_11_0, D3D_FEATURE_LEVEL_10_1, D3D_FEATURE_LEVEL_10_0};
        return D3D11CreateDeviceAndSwapChain(nullptr, D3D_DRIVER_TYPE_HARDWARE, nullptr, 0, levels, std::size(levels),
                                             D3D11_SDK_VERSION, &chain, d3d.swap_chain.out(), d3d.device.out(), nullptr,
                                             d3d.context.out());
    };
    // The flip model needs two buffers and a system that knows it. When it is refused, the same
    // description is tried again with one buffer and the older effect; out() drops anything the
    // first try left behind.
    const HRESULT result = create();
    if (SUCCEEDED(result)) return result;
    chain.BufferCount = 1; // before Windows 10
    chain.SwapEffect = DXGI_SWAP_EFFECT_DISCARD;
    return create();
}

// Alt+Enter is the game's own key.
static void keep_dxgi_from_the_keys(direct3d_presenter &d3d) {
    com_pointer<IDXGIFactory> factory;
    if (SUCCEEDED(d3d.swap_chain->GetParent(IID_PPV_ARGS(factory.out()))))
        factory->MakeWindowAssociation(game_window, DXGI_MWA_NO_WINDOW_CHANGES | DXGI_MWA_NO_ALT_ENTER);
}

static bool compile(const char *entry, const char *profile, const char *name, com_pointer<ID3DBlob> &code) {
    // The name becomes a macro with the value 1, which picks the one #if branch of psmain that is
    // compiled.
    const D3D_SHADER_MACRO macros[] = {
        {name,    "1"    },
        {nullptr, nullptr}
    };
    com_pointer<ID3DBlob> errors;
    if (SUCCEEDED(D3DCompile(direct3d_shader, sizeof direct3d_shader - 1, "present", macros, nullptr, entry, profile, 0,
                             0, code.out(), errors.out())))
        return true;
    log_message(1, "shader compile failed: %s", errors ? static_cast<char *>(errors->GetBufferPointer()) : "?");
    return false;
}

static bool create_shaders(direct3d_presenter &d3d) {
    // One blob serves for all the shaders: out() releases the last code before the next is stored,
    // and the device needs it no longer once the shader exists. No #if tests for VERTICES, as
    // vsmain is the same under every name.
    com_pointer<ID3DBlob> code;
    if (!compile("vsmain", "vs_4_0", "VERTICES", code) ||
        FAILED(d3d.device->CreateVertexShader(code->GetBufferPointer(), code->GetBufferSize(), nullptr,
                                              d3d.vertex_shader.out())))
        return false;
    for (std::size_t i = 0; i < std::size(shader_names); i++)
        if (!compile("psmain", "ps_4_0", shader_names[i], code) ||
            FAILED(d3d.device->CreatePixelShader(code->GetBufferPointer(), code->GetBufferSize(), nullptr,
                                                 d3d.pixel_shaders[i].out())))
            return false;
    return true;
}

using float4 = std::array<float, 4>;
using shader_constants = std::array<float4, 4>; // rect, src, prm, uvx

static bool create_constants_and_samplers(direct3d_presenter &d3d) {
    D3D11_BUFFER_DESC buffer = {};
    buffer.ByteWidth = sizeof(shader_constants);
    buffer.BindFlags = D3D11_BIND_CONSTANT_BUFFER;

    const auto create_sampler = [&](D3D11_FILTER filter, float mip_level, com_pointer<ID3D11SamplerState> &state) {
        D3D11_SAMPLER_DESC sampler = {};
        sampler.Filter = filter;
        sampler.AddressU = sampler.AddressV = sampler.AddressW = D3D11_TEXTURE_ADDRESS_CLAMP;
        sampler.ComparisonFunc = D3D11_COMPARISON_NEVER;
        // Equal limits pin the sampler to one mip level, whatever the size on the screen: 3 for
        // the blur and 0 for the others. The shader therefore never names a level itself.
        sampler.MinLOD = sampler.MaxLOD = mip_level;
        return SUCCEEDED(d3d.device->CreateSamplerState(&sampler, state.out()));
    };
    return SUCCEEDED(d3d.device->CreateBuffer(&buffer, nullptr, d3d.constants.out())) &&
           create_sampler(D3D11_FILTER_MIN_MAG_LINEAR_MIP_POINT, 0, d3d.linear) &&
           create_sampler(D3D11_FILTER_MIN_MAG_MIP_POINT, 0, d3d.nearest) &&
           create_sampler(D3D11_FILTER_MIN_MAG_LINEAR_MIP_POINT, blurred_mip_level, d3d.linear_and_blurred);
}

static bool create_back_buffer_view(direct3d_presenter &d3d) {
    // This reference ends with the function and the view keeps its own, so that resize_back_buffer
    // only has the view to let go of.
    com_pointer<ID3D11Texture2D> buffer;
    return SUCCEEDED(d3d.swap_chain->GetBuffer(0, IID_PPV_ARGS(buffer.out()))) &&
           SUCCEEDED(d3d.device->CreateRenderTargetView(buffer, nullptr, d3d.back_buffer.view.out()));
}

bool platform_start_direct3d() {
    // Built aside and handed over only when complete. platform_show_by_direct3d uses the presenter
    // unchecked, so it may be called only after this has returned true.
    auto d3d = std::make_unique<direct3d_presenter>();
    const window_size size = platform_window_size();
    d3d->back_buffer.size = {std::max(size.width, 1), std::max(size.height, 1)}; // it may start minimised
    if (const HRESULT result = create_device(*d3d); FAILED(result)) {
        log_message(1, "Direct3D 11 unavailable (%08lx); using GDI", result);
        return false;
    }
    keep_dxgi_from_the_keys(*d3d);
    if (!create_back_buffer_view(*d3d) || !create_shaders(*d3d) || !create_constants_and_samplers(*d3d)) return false;
    log_message(1, "renderer: Direct3D 11, %dx%d", d3d->back_buffer.size.width, d3d->back_buffer.size.height);
    presenter = std::move(d3d);
    return true;
}

// ---- a picture

static bool resize_back_buffer(direct3d_presenter &d3d, window_size size) {
    d3d.back_buffer.size = size;
    // ResizeBuffers fails while anything still refers to the old buffers, so the view is released
    // and also unbound from the context first. The 0 and DXGI_FORMAT_UNKNOWN keep the number of
    // buffers and their format.
    d3d.back_buffer.view.reset();
    d3d.context->OMSetRenderTargets(0, nullptr, nullptr);
    return SUCCEEDED(d3d.swap_chain->ResizeBuffers(0, size.width, size.height, DXGI_FORMAT_UNKNOWN, 0)) &&
           create_back_buffer_view(d3d);
}

static bool create_textures(direct3d_presenter &d3d, window_size size) {
    // MipLevels stays 0, which asks for every level down to 1 x 1. GenerateMips fills them by
    // drawing, hence the render target flag beside the shader resource one.
    D3D11_TEXTURE2D_DESC description = {};
    description.Width = size.width;
    description.Height = size.height;
    description.ArraySize = 1;
    description.Format = DXGI_FORMAT_B8G8R8A8_UNORM;
    description.SampleDesc.Count = 1;
    description.BindFlags = D3D11_BIND_SHADER_RESOURCE | D3D11_BIND_RENDER_TARGET;
    description.MiscFlags = D3D11_RESOURCE_MISC_GENERATE_MIPS;
    if (FAILED(d3d.device->CreateTexture2D(&description, nullptr, d3d.texture.out())) ||
        FAILED(d3d.device->CreateShaderResourceView(d3d.texture, nullptr, d3d.texture_view.out())))
        return false;
    d3d.texture_size = size;

    // The size of mip level 3, an eighth each way: 384 x 240 gives 48 x 30. A side under 8 would
    // come out as 0, which no texture can have.
    d3d.blurred.size = {size.width >> blurred_mip_level, size.height >> blurred_mip_level};
    description.Width = d3d.blurred.size.width;
    description.Height = d3d.blurred.size.height;
    description.MipLevels = 1;
    description.MiscFlags = 0;
    com_pointer<ID3D11Texture2D> texture;
    return SUCCEEDED(d3d.device->CreateTexture2D(&description, nullptr, texture.out())) &&
           SUCCEEDED(d3d.device->CreateShaderResourceView(texture, nullptr, d3d.blurred_view.out())) &&
           SUCCEEDED(d3d.device->CreateRenderTargetView(texture, nullptr, d3d.blurred.view.out()));
}

static void draw_quad(direct3d_presenter &d3d, const canvas &on, const picture_quad &quad, int shader,
                      ID3D11ShaderResourceView *texture) {
    const auto of = [](auto... numbers) { return float4{static_cast<float>(numbers)...}; };
    const float width = static_cast<float>(on.size.width), height = static_cast<float>(on.size.height);
    // From pixels to clip space, which runs from -1 to 1 with y upwards. On a canvas of 640 x 480,
    // a left of 160 becomes 160 / 640 * 2 - 1 = -0.5, and a top of 120 becomes 1 - 120 / 480 * 2 =
    // 0.5.
    const auto clip_x = [&](double x) { return x / width * 2 - 1; };
    const auto clip_y = [&](double y) { return 1 - y / height * 2; };
    // The rows go to the shader by position, so their order has to be that of its cbuffer. The
    // part is in texture coordinates, 0 to 1 across the whole picture.
    const shader_constants constants = {
        of(clip_x(quad.left), clip_y(quad.top), clip_x(quad.left + quad.width), clip_y(quad.top + quad.height)),
        of(d3d.texture_size.width, d3d.texture_size.height, quad.width, quad.height),
        of(blurred_mip_level, 0.5, 0, 0),
        of(quad.part_left, quad.part_top, quad.part_width, quad.part_height),
    };
    ID3D11RenderTargetView *const target = on.view;
    const D3D11_VIEWPORT viewport = {0, 0, width, height, 0, 1};
    // The target is set before the texture: the blurred picture is first drawn on and then read,
    // and Direct3D binds nothing in place of a texture that is still the target.
    d3d.context->OMSetRenderTargets(1, &target, nullptr);
    d3d.context->RSSetViewports(1, &viewport);
    d3d.context->UpdateSubresource(d3d.constants, 0, nullptr, constants.data(), 0, 0);
    d3d.context->PSSetShader(d3d.pixel_shaders[shader], nullptr, 0);
    d3d.context->PSSetShaderResources(0, 1, &texture);
    // There is no vertex buffer. vsmain makes the corners from the numbers 0 to 3: (0,0), (1,0),
    // (0,1) and (1,1), which as a strip are two triangles.
    d3d.context->Draw(4, 0);
}

static void draw(direct3d_presenter &d3d, const picture_layout &layout, int filter) {
    ID3D11DeviceContext &context = *d3d.context;
    ID3D11Buffer *const constants = d3d.constants;
    ID3D11SamplerState *const samplers[] = {d3d.linear, d3d.nearest, d3d.linear_and_blurred};
    context.IASetPrimitiveTopology(D3D11_PRIMITIVE_TOPOLOGY_TRIANGLESTRIP);
    context.VSSetShader(d3d.vertex_shader, nullptr, 0);
    context.VSSetConstantBuffers(0, 1, &constants);
    context.PSSetConstantBuffers(0, 1, &constants);
    context.PSSetSamplers(0, std::size(samplers), samplers);

    // The blur costs a mip chain and a pass of its own, and is read only by the sides, so it is
    // left out without them.
    if (!layout.sides.empty()) {
        const picture_quad whole = host_layout(d3d.blurred.size, stretch_to_fill).picture;
        // Has to come before the blur, which reads level 3, while the upload fills only level 0.
        context.GenerateMips(d3d.texture_view);
        draw_quad(d3d, d3d.blurred, whole, blur_shader, d3d.texture_view);
    }
    const float black[4] = {0, 0, 0, 1};
    context.ClearRenderTargetView(d3d.back_buffer.view, black);
    for (const picture_quad &side : layout.sides) draw_quad(d3d, d3d.back_buffer, side, side_shader, d3d.blurred_view);
    draw_quad(d3d, d3d.back_buffer, layout.picture, filter, d3d.texture_view);
}

static bool show(direct3d_presenter &d3d, const u32 *picture, window_size size, const picture_layout &layout,
                 int filter) {
    if (layout.window != d3d.back_buffer.size && !resize_back_buffer(d3d, layout.window)) return false;
    if (size != d3d.texture_size && !create_textures(d3d, size)) return false;
    // The pitch is the bytes from one row to the next, so the rows must follow each other without
    // gaps: 384 pixels make 1536.
    d3d.context->UpdateSubresource(d3d.texture, 0, nullptr, picture, size.width * sizeof *picture, 0);
    draw(d3d, layout, filter);
    // Interval 0 presents without waiting for the screen's refresh. A covered window is not a
    // failure, but a lost device is.
    return SUCCEEDED(d3d.swap_chain->Present(0, 0));
}

bool platform_show_by_direct3d(const u32 *picture, int width, int height, const picture_layout &layout, int filter) {
    return show(*presenter, picture, {width, height}, layout, filter);
}

// GDI cannot draw on a window that a swap chain has presented to. The old one goes when the picture stands in the new one.
void platform_change_to_gdi(const u32 *picture, int width, int height, const pixel_rectangle &place) {
    const HWND old = replace_game_window();
    platform_show_by_gdi(picture, width, height, place);
    if (GetForegroundWindow() == old) SetForegroundWindow(game_window);
    // The swap chain belongs to the old window, so it goes first.
    presenter.reset();
    DestroyWindow(old);
}
