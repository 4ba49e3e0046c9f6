namespace Oxnyl.Client;

/// <summary>The object that the scripts make for the whole game.</summary>
public interface IGame
{
    void OnInit(bool isDebug);

    void OnDestroy();

    [ForOthers]
    void Tick(float deltaTime);
}

/// <summary>The scripts' "Game.New".</summary>
public delegate IGame? GameNew();
