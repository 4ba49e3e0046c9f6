local Events, Popup = require 'Events', require 'part/Popup'

Events.Listen(CS.EventTriggerType.ExitToInternet, function()
    Popup.Insist('Connection lost', 'The connection to the game was lost. Please log in again.', 'LOG IN', function()
        CS.NylGameCore.Instance.SceneMgr:BackToChose()
    end)
end)
