-- Asking for a gun that one does not own buys it.
local Goods, Items, Player = require 'part/Goods', require 'part/Items', require 'part/Player'
local Popup, Window = require 'part/Popup', require 'part/Window'

local GunsView = {}

-- None for a gun that the player may use as it is.
local function price_of(gun)
    local prices = gun.NeedProp and gun.NeedProp.Prop
    if not prices or #prices == 0 or gun.UID == Player.Avatar().GunId then return nil end
    if Items.Owned(gun.ItemId) == 0 then return prices[0] end
end

function GunsView:OnInit()
    self.panel = Window.New(self, 'Guns', { money = true })
    self.cards = {}
    for id, gun in pairs(CS.Config_FishGun.Datas) do
        local card, thing = self.panel:Copy('Cards/Card', 'Gun' .. id), Goods.Of(gun.ItemId)
        card:Write('Name', gun.GunName)
        card:Write('About', thing.about)
        card:Picture('Picture', thing.icon)
        card:Find('Glow', CS.Image).Color = thing.color
        self.cards[id] = card
    end
    self:Hear('SwitchGun', function(_, id)
        if id ~= self.wanted then return end
        self.wanted = nil
        self:Close()
    end)
end

function GunsView:OnShow()
    self.wanted = nil
    for id, card in pairs(self.cards) do
        local gun, is_used = CS.Config_FishGun.GetData(id), id == Player.Avatar().GunId
        local price = price_of(gun)
        card:SetActive('Chosen', is_used)
        card:SetActive('Use', not price)
        card:SetActive('Buy', price)
        card:Button('Use', is_used and 'IN USE' or 'USE', not is_used and function() self:Take(id) end or nil)
        if price then
            card:Picture('Buy/Icon', Goods.Of(price.PropId).icon)
            card:Button('Buy', Goods.Amount(price.PropId, price.PropCount), function()
                Popup.Buy({ thing = 'the ' .. gun.GunName, price = price.PropCount, currency = price.PropId }, function() self:Take(id) end)
            end)
        end
    end
end

function GunsView:Take(id)
    self.wanted = id
    self:Request(function() Player.Avatar():OnSwitchGun(id) end, function(is_refused)
        -- A refusal has said why.
        if id == self.wanted and not is_refused then Popup.Tip('You cannot take this gun right now.') end
    end)
end

return GunsView
