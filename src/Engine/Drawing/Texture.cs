using SkiaSharp;

namespace Oxnyl.Engine;

/// <summary>A picture. It is unpacked and handed to the device when it is first drawn.</summary>
public sealed class Texture : Asset
{
    readonly byte[]? _encoded;
    readonly IDrawingDevice _device = World.Current.Drawing.Device;
    int _handle;

    /// <summary>Takes a PNG or JPEG file. Its size is read at once, and a damaged one refused.</summary>
    public Texture(string name, byte[] encoded)
        : base(name)
    {
        _encoded = encoded;
        using var codec = SKCodec.Create(new SKMemoryStream(encoded))
            ?? throw new InvalidDataException($"{name} is not a picture that can be read");
        Width = codec.Info.Width;
        Height = codec.Info.Height;
    }

    /// <summary>A picture from pixels, rows from the top, colours multiplied by their alpha.</summary>
    public Texture(string name, int width, int height, ReadOnlySpan<uint> pixels)
        : base(name)
    {
        Width = width;
        Height = height;
        _handle = _device.CreateTexture(width, height, pixels, smoothWhenSmall: false);
    }

    /// <summary>A picture for a camera to draw into.</summary>
    public Texture(string name, int width, int height)
        : base(name) => (Width, Height, IsTarget) = (width, height, true);

    Texture(string name, int size)
        : base(name) => (Width, Height, _handle) = (size, size, _device.CreateGreyTexture(size, size));

    /// <summary>An empty square picture without colours.</summary>
    internal static Texture Grey(string name, int size) => new(name, size);

    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>A camera draws into it, and its rows count from below.</summary>
    public bool IsTarget { get; }

    internal int Handle
    {
        get
        {
            if (_handle == 0 && _encoded != null)
                Upload();
            else if (_handle == 0 && IsTarget)
                _handle = _device.CreateTarget(Width, Height);
            return _handle;
        }
    }

    /// <summary>Paints into a picture that <see cref="Grey"/> has made.</summary>
    internal void Update(int x, int y, int width, int height, ReadOnlySpan<ushort> pixels) => _device.UpdateGreyTexture(Handle, x, y, width, height, pixels);

    /// <summary>Gives a camera's picture another size; it is empty until that draws again.</summary>
    public void Resize(int width, int height)
    {
        if (!IsTarget)
            throw new InvalidOperationException($"{Name} is no picture of a camera");
        if ((width, height) == (Width, Height))
            return;
        Release();
        (Width, Height) = (width, height);
    }

    /// <summary>The picture as a PNG file.</summary>
    public byte[] ToPng() => _encoded ?? throw new InvalidOperationException($"{Name} was made at run time: its pixels are not kept");

    protected override void Release()
    {
        if (_handle != 0)
            _device.DestroyTexture(_handle);
        _handle = 0;
    }

    void Upload()
    {
        using var bitmap = SKBitmap.Decode(_encoded, new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        if (bitmap == null)
        {
            Log.Error($"{Name} is damaged and not shown");
            _handle = _device.CreateTexture(1, 1, [0u], smoothWhenSmall: false);
            return;
        }
        var pixels = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        _handle = _device.CreateTexture(Width, Height, pixels, smoothWhenSmall: true);
    }
}
