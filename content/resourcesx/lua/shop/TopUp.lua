-- What is sold for money. The answer to an order is shown by feature/Shop.lua.
local Config, Goods, Player = require 'part/Config', require 'part/Goods', require 'part/Player'

local TopUp = {}
TopUp.__index = TopUp

local SHOP_MODULE, ANY_CHANNEL = 1, 0

local function fill(cell, product)
    cell:Picture('Picture', product.IcomPath)
    cell:Write('Tip', product.SellingTips)
    cell:Write('Name', product.ItemName)
    cell:Write('Note', ('%s %s  ·  %d VIP points'):format(
        Goods.Amount(product.UIDProp, product.ItemNum), Goods.Of(product.UIDProp).name:lower(), product.VipValue))
    cell:Button('Buy', ('$%d.%02d'):format(product.SecondPrice // 100, product.SecondPrice % 100), function()
        Player.Avatar():OnRolePay(product.UID, ANY_CHANNEL)
    end)
end

function TopUp.New(view, page)
    local self = setmetatable({ list = page:List('List', fill, { empty = 'Gold, gems and cards will be offered here.' }) }, TopUp)
    view:HearOn(self, { FetchBannedFunction = TopUp.List })
    return self
end

function TopUp:Show()
    if #self.list.rows == 0 then self:List({}) end
end

function TopUp:Fetch()
    Player.Avatar():OnFetchBannedFunction(SHOP_MODULE)
end

function TopUp:List(banned_ids)
    local banned = {}
    for _, id in ipairs(banned_ids) do banned[id] = true end
    self.list:Show(Config.Rows(CS.Config_Recharge, function(product)
        return not banned[product.UID] and (product.isShopping or product.RechargePrivilege > 0)
    end))
end

return TopUp
