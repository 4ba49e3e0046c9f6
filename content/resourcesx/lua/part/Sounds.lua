-- The rows of the table of sounds that screens play: Sounds.Play(Sounds.Win).
return { Win = 15017, Level = 214017, Coins = 8003017, Warning = 8006017, Play = CS.NylLuaUtils.PlaySound }
