// The settings of a printed PDF, from Electron's names to those of Chromium. Both count in inches.

const PAPER_SIZES = {
  A0: [33.1, 46.8],
  A1: [23.4, 33.1],
  A2: [16.54, 23.4],
  A3: [11.7, 16.54],
  A4: [8.27, 11.7],
  A5: [5.83, 8.27],
  A6: [4.13, 5.83],
  Legal: [8.5, 14],
  Letter: [8.5, 11],
  Tabloid: [11, 17],
  Ledger: [17, 11],
} as const

export function toPrintSettings({ pageSize = 'Letter', margins = {}, ...same }: Electron.PrintToPDFOptions): object {
  const [paperWidth, paperHeight] =
    typeof pageSize === 'string' ? PAPER_SIZES[pageSize] : [pageSize.width, pageSize.height]
  const { top: marginTop, bottom: marginBottom, left: marginLeft, right: marginRight } = margins
  return { ...same, paperWidth, paperHeight, marginTop, marginBottom, marginLeft, marginRight }
}
