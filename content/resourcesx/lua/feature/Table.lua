local Views = require 'Views'

Views.Table = 40031
Views.Guns = 210031
Views.Payouts = 211031
