namespace Oxnyl.Engine;

/// <summary>Shows a whole texture in the object's rectangle, such as the picture of a camera.</summary>
public class RawImage : Graphic, ITextured
{
    public Texture? Texture { get; set; }

    public void SetMainTexture(Sprite picture) => Texture = picture.Texture;

    public override void Draw(Painter painter)
    {
        if (Texture.Exists())
            painter.Quad(Transform, Area, Texture.IsTarget ? new Rect(0, 1, 1, -1) : new Rect(0, 0, 1, 1), Texture, Color);
    }
}
