const NAMES =
  'af 阿富汗, am 亚美尼亚, az 阿塞拜疆, bh 巴林, bd 孟加拉国, bt 不丹, cn 中国, ge 格鲁吉亚, hk 香港, in 印度, ' +
  'id 印度尼西亚, ir 伊朗, iq 伊拉克, il 以色列, jp 日本, jo 约旦, kz 哈萨克斯坦, kw 科威特, kg 吉尔吉斯斯坦, la 老挝, ' +
  'lb 黎巴嫩, mo 澳门, my 马来西亚, mv 马尔代夫, mn 蒙古, mm 缅甸, np 尼泊尔, om 阿曼, pk 巴基斯坦, ph 菲律宾, ' +
  'qa 卡塔尔, sa 沙特阿拉伯, sg 新加坡, kr 韩国, lk 斯里兰卡, sy 叙利亚, tw 台湾, tj 塔吉克斯坦, th 泰国, tr 土耳其, ' +
  'tm 土库曼斯坦, ae 阿联酋, uz 乌兹别克斯坦, vn 越南, ps 巴勒斯坦, ' +
  'al 阿尔巴尼亚, ad 安道尔, at 奥地利, by 白俄罗斯, be 比利时, ba 波黑, bg 保加利亚, hr 克罗地亚, cy 塞浦路斯, cz 捷克, ' +
  'dk 丹麦, ee 爱沙尼亚, fi 芬兰, fr 法国, de 德国, gr 希腊, hu 匈牙利, is 冰岛, ie 爱尔兰, it 意大利, lv 拉脱维亚, ' +
  'li 列支敦士登, lt 立陶宛, lu 卢森堡, mk 北马其顿, mt 马耳他, md 摩尔多瓦, mc 摩纳哥, me 黑山, nl 荷兰, no 挪威, ' +
  'pl 波兰, pt 葡萄牙, ro 罗马尼亚, ru 俄罗斯, sm 圣马力诺, rs 塞尔维亚, sk 斯洛伐克, si 斯洛文尼亚, es 西班牙, se 瑞典, ' +
  'ch 瑞士, ua 乌克兰, gb 英国, va 梵蒂冈, ' +
  'ao 安哥拉, bj 贝宁, bw 博茨瓦纳, bf 布基纳法索, bi 布隆迪, cm 喀麦隆, cv 佛得角, cf 中非共和国, td 乍得, km 科摩罗, ' +
  'cd 刚果民主共和国, cg 刚果共和国, ci 科特迪瓦, dj 吉布提, dz 阿尔及利亚, eg 埃及, er 厄立特里亚, et 埃塞俄比亚, ga 加蓬, ' +
  'gm 冈比亚, gh 加纳, gn 几内亚, gw 几内亚比绍, ke 肯尼亚, ls 莱索托, lr 利比里亚, ly 利比亚, mg 马达加斯加, mw 马拉维, ' +
  'ml 马里, mr 毛里塔尼亚, mu 毛里求斯, ma 摩洛哥, mz 莫桑比克, na 纳米比亚, ne 尼日尔, ng 尼日利亚, re 留尼汪, rw 卢旺达, ' +
  'st 圣多美和普林西比, sn 塞内加尔, sd 苏丹, ss 南苏丹, sz 斯威士兰, tz 坦桑尼亚, tg 多哥, tn 突尼斯, ug 乌干达, zm 赞比亚, ' +
  'zw 津巴布韦, ' +
  'ar 阿根廷, bs 巴哈马, bb 巴巴多斯, bz 伯利兹, bo 玻利维亚, br 巴西, ca 加拿大, cl 智利, co 哥伦比亚, cr 哥斯达黎加, ' +
  'cu 古巴, dm 多米尼克, do 多米尼加共和国, ec 厄瓜多尔, sv 萨尔瓦多, gq 赤道几内亚, gd 格林纳达, gt 危地马拉, gy 圭亚那, ' +
  'ht 海地, hn 洪都拉斯, jm 牙买加, mx 墨西哥, ni 尼加拉瓜, pa 巴拿马, py 巴拉圭, pe 秘鲁, pr 波多黎各, kn 圣基茨和尼维斯, ' +
  'lc 圣卢西亚, vc 圣文森特和格林纳丁斯, sr 苏里南, tt 特立尼达和多巴哥, us 美国, uy 乌拉圭, ve 委内瑞拉, ' +
  'au 澳大利亚, fk 福克兰群岛, fj 斐济, pf 法属波利尼西亚, ki 基里巴斯, mh 马绍尔群岛, fm 密克罗尼西亚联邦, nr 瑙鲁, ' +
  'nc 新喀里多尼亚, nz 新西兰, pw 帕劳, pg 巴布亚新几内亚, ws 萨摩亚, sb 所罗门群岛, tk 托克劳, to 汤加, tv 图瓦卢, ' +
  'vu 瓦努阿图, gu 关岛, ' +
  'za 南非, kh 柬埔寨, ye 也门, bn 文莱, so 索马里, tl 东帝汶, sc 塞舌尔, sl 塞拉利昂';

/** Chinese names by lower-case code. */
export const countryFlagNameMap: Readonly<Record<string, string>> = Object.fromEntries(
  NAMES.split(', ').map((entry) => [entry.slice(0, 2), entry.slice(3)]),
);
