namespace Oxnyl.Engine;

/// <summary>A visual that takes its look from one picture.</summary>
public interface ITextured
{
    void SetMainTexture(Sprite picture);
}
