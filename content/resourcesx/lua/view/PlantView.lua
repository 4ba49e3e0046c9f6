-- What to grow in a planter.
local Goods, Home, Shelf, Window, Words = require 'part/Goods', require 'home/Home', require 'home/Shelf', require 'part/Window', require 'part/Words'
local Config = require 'part/Config'

local PlantView = {}

function PlantView:OnInit()
    self.shelf = Shelf.New(Window.New(self, 'Plant'):At('Plants'), 363000, function(row)
        return {
            about = ('Ripe after %s.\nBrings %d × %s.'):format(Words.TimeLeft(row.Seconds), row.CropCount, Goods.Of(row.Crop).title),
            third = { 'PLANT', function() self:Plant(row) end, gold = row.Price },
        }
    end)
end

function PlantView:OnShow(planter)
    self.planter = planter or self.planter
    self.shelf:Show(Config.Rows(CS.Config_Plant))
end

function PlantView:Plant(row)
    CS.Gate.Instance:DoHomelandPlant(Home.GARDEN, self.planter, row.UID)
    self:Close()
end

return PlantView
