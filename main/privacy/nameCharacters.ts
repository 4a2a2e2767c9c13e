// The characters by which a person's name is told from the other words of a sentence.

import { countWordsWith } from './everydayWords'
import { characters, NAME_FOLLOWER, NOT_IN_NAME } from './partyWords'

/** Surnames that begin so many words that alone they tell of no person: 曾多次, 全家, 常年. */
export const EVERYDAY_SURNAMES = characters(`
  时国充经后全计都强应家党解支从房印农水管干平相和空谈广那成游通方简车别单边路符万荆堵步储包劳居越利融于尚东丰向习景任
  项关常衡满毕山左钱幸宰怀迟容仇咸鱼席元井皮乐曾严曲薄双权班余厉羊文程高闻浦牧石尤米冀蒙许濮申季籍巩段阴纪松武养花滑寿
  费红查安盛弓舒古章须龙秋易甘贡仰巴封仲冷宣师盖明牛伏富宗苗苍温诸宁白辛隆麻司沙束池宿宫连祖谷益付代普刀门海木银铁扶暴
  危勾青楚晋占云令南商查楼豆况鲜战玉智朴阳黑斯
`)

/** The characters of which nearly all given names are made. */
const GIVEN_NAME_CHARACTERS = characters(`
  伟芳娜敏静丽强磊军洋勇艳杰娟涛明超秀霞平刚桂英华玉兰红梅建国志文辉力斌波燕玲云飞鹏宇浩轩涵子梓欣怡诗雨佳俊凯博睿晨阳
  天昊思琪雅婷慧颖倩雪琳瑶莹洁媛悦妍萱蕾薇菲露蓉莉莎萍莲菊凤珍珠琴瑛瑜瑾璇璐珊珂玥玮玟琦瑞璟琛琨珺珩瑄春夏秋冬生林森松
  柏枫桐楠梁栋树根柱荣茂盛福禄寿喜庆祥吉安宁康健泰昌兴旺隆丰裕顺达成功胜捷旋仁义礼智信忠孝廉诚德贤善良厚朴正直毅坚恒守
  敬恭谦和睦友爱惠慈光耀煌亮晶晖晓旭日昱曦昕晗晟晴暄朗海江河浪潮湖泉源溪清澜润泽泓沛瀚淼淳深洪济沁沐沫渊湘滢漪潇峰岩石
  岳岭岗峻崇岚崎巍山川龙虎豹鹤鸿雁鹰麟骏骥金银铜铁钢铮锋锐钧钰铭锦鑫鉴镇锡铎钊武章翰墨书词棋画艺学才彦儒哲聪家邦民兵卫
  东西南北中京三四五六七八九立业创新跃旗向永久长远世代传承继绍先祖宗延一二大小元亨贞启展宏广圆芸芬芝芹苗苑茵茜荷菁萌蓓
  蔓蕊蓝花卉桃棠杏柳杨娇娥娴婉婧婵嫣姣姝姗娅婕妙若依伊语忆恩惜情意冰霜霖雷霓虹风翔翼翎羽翀孔孟曾伯仲叔季兆士仕臣夫宝保
  全群权政来少幼尔可乐升高腾登攀卓冠魁星辰宸宙乾坤祎祺禧禹尧舜帅彬彪彤影勤俭耕田禾稷穗贵宾赞赐栓锁妞培基城增壮彩绮绣纯
  素丝绿紫青丹朱碧翠黛琼音韵鸣歌舞甜蜜香馨冉希望盼愿尚航帆舟迪铃勋励勉勃洲召君占存竞端竹筠笑策训谊诺谨钦靖靓颂雄百万千
  化如会心嘉诒娣豪眉佩淑瑗芙菱芷柔梦蝶盈灵巧滨洛渝璋璧尊崧嵩峥嵘迅逸遥遵迎迈运逊雯霆霏韬韶颐飒骁骋骄鹃黎默龄莘蕙藤衡诠
  谋谱豫赫轶轲选郁郎采铠锟键阔隽震霄馥驹骅鸾麒齐晏普暖曙朋朔本材杉桓桥楚楷榜歆毓沅津涌淇滔滕潜澄濂灏炫烈爽牧犇献玄珏琮
  琰甫申畅疆皓砚硕祈科秦程稳穆竣精繁纲纪纶羚羲庚寅卯翊聆肃育胤苹茗荃荟葆蒂薪虞蛟衍裳言贝越逵郡铧铸闻阅陆陶颀骐骞鲲麦发
  财富有余庭廷耘蒙蕴怀进步彰克炳焕炎炜烨烽焰灿熙然煜照焱熠桦桢梧椿榕樱檀柯栩格凡亚弘弟维绪绵缨美荔莺菡葵蒋蓬蔚利月双联
  援朝抗均多早晚念怜重滇粤鄂晋冀鲁皖苏浙闽赣陇甘辽沪黔仙伶俐俏傲允凌凝劭匀吟咏品喆垚夕奇奎奕妤妮姿嫚宛宜寒屏嵋
  伦宽奋昂笃唯圣慕弦筝颜妃帛恋恬悟悠惟愉慎懿拓振旎映曼柄栗梨棣楹槐橙殊沧泳泾洵浣涓淮温湛澎濯炘烁焜熹燃燮珞珣珮琍琚琬瑚瑟璞甄略皎盟睛瞳砺磐秉稼
  窈笛筱籽粒粟絮绢绽缦罗羿聚肇艾芃芊芍芮芯苇茉茹荆荞莓莞菀萧葛蒲蔷薏蘅虔融襄询谧赋辕迦逍钏镕霁韧颍驰骊鸥鹂鹊鹿麓鼎祯祉
  祐裘逢遂枝招土田洙
`)

/** Characters that no word has stand in names alone. */
const RARE = /^(?:[\u3400-\u4dbf\u9fa6-\u9fff]|[\ud840-\ud8ff][\udc00-\udfff])$/

/** And whatever hardly any word has: 嫦. */
export function isGivenCharacter(character: string): boolean {
  return (
    GIVEN_NAME_CHARACTERS.has(character) ||
    RARE.test(character) ||
    (/\p{Script=Han}/u.test(character) && countWordsWith(character) < 2)
  )
}

/** 付 and 应 are mostly other words, but 于 is many people's surname. */
export function isFunctionWord(surname: string): boolean {
  const isUsed = NOT_IN_NAME.has(surname) || NAME_FOLLOWER.has(surname)
  return isUsed && EVERYDAY_SURNAMES.has(surname) && surname !== '于'
}

/** Of them, those that hardly ever are a given name alone: 后来, 白天, 文书, 任意. */
export const SELDOM_ALONE = characters(`
  来意天元书章水子柱大小家中国生业学政心世余有百千万会如然友才全权群金山石田边东西南北花草木米豆面本材科程言起前后发财
  富先向能可理性用力气情期时年月日数量分合同开展长地公民主法律行动作运通选键闻阅模横领顶顾房屋儿兵存占进步
`)
