-- The four seats as they are shown: 1 and 2 near, 3 and 4 far. The game itself writes the others' gold and bets.
local Player = require 'part/Player'

local Seats = {}

local Event = CS.EventTriggerType
local OWN_NAME, OTHER_NAME = CS.Color(0.55, 0.96, 0.68, 1), CS.Color(0.77, 0.93, 1, 1)

local numbers = {}

-- The seat of a player at this table, if he has one.
function Seats.Of(guid)
    return numbers[guid]
end

local function mount(guid, gun)
    CS.NylEventTrigger.Diepatch(Event.FishingSwitchGun, guid, gun)
end

-- Calls back with the player's own seat and its panel when he has sat down.
function Seats.Watch(view, seated)
    numbers = {}
    local function show(number, is_taken)
        local seat = view:At('Seats/Seat' .. number)
        seat:SetActive('Free', not is_taken)
        seat:SetActive('Taken', is_taken)
        return seat:At('Taken')
    end

    view:Listen(Event.NetFishingJoin, function(_, guid, is_own, place, photo, name, _, gun)
        if place < 0 or place > 3 then return end
        for other, number in pairs(numbers) do
            if number == place + 1 then numbers[other] = nil end
        end
        numbers[guid] = place + 1
        local seat = show(place + 1, true)
        seat:WritePlain('Plate/Name', name)
        seat:Find('Plate/Name', CS.Text).Color = is_own and OWN_NAME or OTHER_NAME
        CS.NylLuaUtils.CreateSprite(photo, seat:Find('Plate/Head', CS.Image), nil)
        mount(guid, gun)
        if is_own then return seated(seat) end

        seat:Write('Plate/Gold', '')
        seat:Write('Bet/Amount', '')
        CS.NylEventTrigger.Diepatch(Event.InitBattleView, guid, seat:Find('Plate/Gold', CS.Text), nil, nil, seat:Find('Bet/Amount', CS.Text), 0, gun)
    end)
    view:Listen(Event.NetFishingExit, function(_, guid)
        if numbers[guid] then show(numbers[guid], false) end
        numbers[guid] = nil
    end)
    view:Listen(Event.UpdateUseGun, function(_, guid, gun) mount(guid, gun) end)
    view:Hear('SwitchGun', function(_, gun)
        local avatar = Player.Avatar()
        avatar.GunId = gun
        mount(avatar.ID, gun)
    end)
end

return Seats
