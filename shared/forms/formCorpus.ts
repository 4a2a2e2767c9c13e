// What the program says of its court forms: how many there are, whose they are, and whether all their parts are there.

/** How many kinds of case the notice has forms for. Most kinds have two forms, a complaint and a defence. */
export const OFFICIAL_FORM_CLASS_COUNT = 67
export const OFFICIAL_FORM_NOTICE = '法〔2025〕82号'

/** No lawyer may take a form of the program for one of the courts. */
export const OWN_FORMS_NOTE =
  'Kestrane自制的表格，不是最高人民法院印发的示范文本；法院要求用示范文本的，请以法院提供的为准。'

type FormLibraryText = { heading: string; note: string }

/** For forms that a court has published. */
export function describeFormLibrary(sheetCount: number): FormLibraryText {
  return {
    heading: `${sheetCount} 份示范文本`,
    note: `取自最高人民法院${OFFICIAL_FORM_NOTICE}印发的 ${OFFICIAL_FORM_CLASS_COUNT} 类案件示范文本；一类案件常含起诉状与答辩状两份，所以份数多于类数。`,
  }
}

export function describeOwnForms(sheetCount: number): FormLibraryText {
  return { heading: `${sheetCount} 份自制表格`, note: OWN_FORMS_NOTE }
}

type AssetCounts = { officialCount: number; schemaCount: number; templateCount: number }

/** `officialCount` counts the Word files that the schemas and templates are made from. */
export function describeFormAssetGap({ officialCount, schemaCount, templateCount }: AssetCounts) {
  if (officialCount === schemaCount && schemaCount === templateCount) {
    return { isComplete: true, text: `${schemaCount} 份已全部编译并可回填` }
  }
  const gaps = [
    schemaCount < officialCount && `${officialCount - schemaCount} 份官方文本还没编译成要素表`,
    templateCount < schemaCount && `${schemaCount - templateCount} 份缺可回填的模板`,
  ].filter(Boolean)
  const mismatch = `份数对不上（官方 ${officialCount} / 要素表 ${schemaCount} / 模板 ${templateCount}）`
  return { isComplete: false, text: gaps.join('；') || mismatch }
}
