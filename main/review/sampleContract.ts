// A labour contract full of typical mistakes, with which anybody can try a review. All names are invented.

export const SAMPLE_CONTRACT_NAME = '样例劳动合同.docx'

export const SAMPLE_CONTRACT_PARAGRAPHS = [
  '劳动合同书',
  '甲方：北京青禾科技有限公司',
  '乙方：张三',
  '第一条 本合同期限为两年，自2025年2月30日起至2027年1月31日止，其中试用期八个月。',
  '第二条 乙方月工资为人民币壹万元整（¥50,000），于每月______日以现金方式发放。',
  '第三条 甲方：上海远帆咨询有限公司不为乙方缴纳社会保险，乙方自愿放弃，由甲方按月折现发放。',
  '第五条 乙方在合同期内提出离职的，应向甲方支付违约金人民币伍万元整（¥50,000）。',
  '第六条 乙方离职后两年内不得在同行业任职，甲方无需支付经济补偿。',
  '第七条 甲方可根据经营需要随时调整乙方的工作岗位与工作地点，乙方应无条件服从。',
]
