import { readPinyin } from './pinyin';
import { cityIn, cityInEnglish } from './places';
import { translateGoods } from './words';

/** Surnames that are read differently than the same characters elsewhere. */
const SURNAMES: Readonly<Record<string, string>> = Object.fromEntries(
  '单 Shan|曾 Zeng|仇 Qiu|解 Xie|查 Zha|区 Ou|翟 Zhai|覃 Qin'.split('|').map((line) => line.split(' ')),
);
const SURNAME =
  /^(?:欧阳|司马|上官|诸葛|东方|皇甫|尉迟|公孙|慕容|令狐|司徒|夏侯|端木|[王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩邓冯曹彭曾肖萧田董潘袁蔡蒋余于杜叶程魏苏吕丁任卢姚沈钟姜崔谭陆范汪廖石金韦贾夏付傅方邹熊白孟秦邱丘侯江尹薛闫阎段雷龙黎史陶贺毛郝顾龚邵万覃武钱戴严莫孔向汤温康施文牛樊葛邢安齐易乔伍庞颜倪庄聂章鲁岳翟殷詹申欧耿关兰焦俞左柳甘祝包宁尚符舒阮柯纪梅童凌毕单季裴霍涂成苗谷盛曲翁冉骆蓝路游辛靳管柴蒙鲍华喻祁蒲房滕屈饶解牟艾尤阳时穆农司卓古吉缪简车项连芦麦褚娄窦戚岑景党宫费卜冷晏席卫米柏宗瞿桂全佟应臧闵苟邬边卞姬师和仇栾隋商刁沙荣巫寇桑郎甄丛仲虞敖巩明佘池查麻苑迟邝官封谈匡鞠惠荆乐冀胥南班储原栗燕楚鄢劳谌奚皮粟冼蔺楼盘满闻位厉伊仝区郜海阚花权强帅屠豆朴盖练廉禹井祖漆巴丰支卿国狄平计索宣晋相初门云容敬来扈晁芮都普阙浦戈伏鹿薄邸雍辜羊阿乌母裘亓修邰赫杭])(?=\p{sc=Han}{1,2}$)/u;
const LATIN_NAME = /^[A-Z][a-z]+(?: [A-Z][A-Za-z.-]*)*$/;

/** A person's name as foreigners write it: "Yutong Chen" for "陈雨桐"; undefined if the text is no such name. */
export function personInEnglish(name: string): string | undefined {
  if (LATIN_NAME.test(name)) return name;
  const [surname] = SURNAME.exec(name) ?? [];
  if (!surname) return undefined;
  return `${readPinyin(name.slice(surname.length))} ${SURNAMES[surname] ?? readPinyin(surname)}`;
}

/** The last words of company names. */
const BUSINESSES = new Map(
  '机械 Machinery|机电 Electromechanical|电子 Electronics|电器 Electric|科技 Technology|纺织 Textile|服饰 Apparel|服装 Garment|食品 Food|茶业 Tea|日用品 Commodity|用品 Supplies|五金 Hardware|工具 Tools|塑料 Plastics|塑胶 Plastics|橡胶 Rubber|家具 Furniture|家居 Home Products|工艺品 Crafts|礼品 Gifts|玩具 Toys|包装 Packaging|照明 Lighting|灯饰 Lighting|医疗 Medical|化工 Chemical|建材 Building Materials|陶瓷 Ceramics|玻璃 Glass|金属 Metal|汽配 Auto Parts|新能源 New Energy|农业 Agriculture|贸易 Trading|进出口 Import and Export|国际贸易 International Trading|实业 Industrial|木业 Wood|竹业 Bamboo|石材 Stone|皮革 Leather|皮具 Leather Goods|箱包 Bags|鞋业 Footwear|铝业 Aluminium|钢铁 Steel|铸造 Casting|轴承 Bearings|阀门 Valves|泵业 Pumps|电缆 Cable|纸业 Paper|印刷 Printing|针织 Knitting|渔具 Fishing Tackle|户外 Outdoor|工贸 Industry and Trade|材料 Materials|设备 Equipment|制品 Products'
    .split('|')
    .map((line) => line.split(/ (.*)/) as [string, string]),
);
const businessAtEnd = (name: string): string =>
  [...BUSINESSES.keys()].filter((words) => name.endsWith(words)).toSorted((a, b) => b.length - a.length)[0] ??
  '';

const PROVINCE =
  /(?:浙江|江苏|广东|福建|山东|河北|河南|安徽|江西|湖南|湖北|四川|陕西|山西|辽宁|吉林|黑龙江|广西|云南|贵州|海南|甘肃)省?/;
/** "南通棉朵纺织有限公司", "东莞恒卷机械", but not "惠州的乐器厂". */
const COMPANY =
  /(?:^|厂名|公司名|[我是在叫和，,：:\s])((?:(?![的是做在叫])\p{sc=Han}){4,14}?)((?:股份|有限)*公司|集团|(?<!工)厂|(?=[的，,。\s]|$))/gu;
/** The Chinese name of a company in a text, without its province; '' if there is none. */
export function companyNameIn(text: string): string {
  const names = Array.from(text.replace(PROVINCE, '').matchAll(COMPANY), ([, name = '', form = '']) =>
    form || businessAtEnd(name) || /[叫名]$/.test(text.slice(0, text.indexOf(name))) ? name + form : '',
  );
  return names.find(companyNameInEnglish) ?? '';
}

/** A company's name as Chinese companies write it in English: "Nantong Mianduo Textile Co., Ltd."; '' if unclear. */
export function companyNameInEnglish(chinese: string): string {
  const name = chinese.replace(/(?:股份|有限)*公司$|集团$|厂$/, '');
  const city = cityIn(name.slice(0, 3));
  const inCity = name.slice(city.length).replace(/^市/, '');
  // "佛山顺德金悦五金"
  const town = cityIn(inCity.slice(0, 2));
  const rest = inCity.slice(town.length).replace(/^[市区县镇]/, '');
  // Most brands have two characters: "蜂源" in "蜂源养蜂用品".
  const goods = translateGoods(rest.slice(2));
  const business = businessAtEnd(rest);
  const brand = goods ? rest.slice(0, 2) : rest.slice(0, -business.length || undefined);
  const line =
    BUSINESSES.get(goods ? rest.slice(2) : business) ??
    goods?.replaceAll(/\b\p{Ll}/gu, (first) => first.toUpperCase());
  if (!city || !brand) return '';
  const place = [city, town].filter(Boolean).map(cityInEnglish).join(' ');
  // "沧州铁骏"
  if (!line) return rest.length === 2 ? `${place} ${readPinyin(rest)}` : '';
  return `${place} ${readPinyin(brand)} ${line} ${chinese.endsWith('厂') ? 'Factory' : 'Co., Ltd.'}`;
}
