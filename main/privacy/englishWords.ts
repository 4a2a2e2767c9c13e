// Words of English contracts and mails that are nobody's name: Minimum Guarantee, Managing Director.

import { words } from './partyWords'

/** Without those by which many are called, as Price, Summer or Law. */
const ENGLISH = new Set(
  words(`
  about above accept acceptance accepted access accident according account accountant accounting accounts accrued
  acknowledge acknowledged acquisition across act action actions active actual add added addendum addition additional
  address addresses adjust adjustment admin administration administrative advance advice advise advised affidavit
  after afternoon again against agency agenda agent agents agree agreed agreement agreements aircraft all allow
  allowance allowed almost also although aluminium always ambassador amend amended amendment amendments among amount
  amounts analysis analyst anchorage and annex annexes anniversary annual another answer any anybody anyone anything
  apartment apologies appendix applicable application apply appointment approval approve approved arbitration
  arbitrator architect are area arrange arranged arrangement arrival arrive arrived article articles as ask asked
  assembly assessment asset assets assign assigned assignment assistance assistant associate association at attached
  attachment attachments attend attendance attention audit audited auditor authority authorization authorized
  automatic available average award awarded aware away back backup bad bags balance bank banking bankruptcy bargain
  barge based basic basis batch battery bearing bearings because become beef been beer before begin beginning behalf
  behind being believe below beneficiary benefit benefits berth between beyond bid billing binding board boarding body
  bond bonus book booking both bottle bottles bottom box boxes branch brand breach break breakdown breakfast bring
  broken broker brokerage broom budget buffer build building built bulk bulkhead bulletin bundle bunker burden bureau
  business but buy buyer buyers buying by cable cables cadet calculation calendar call called calls came can cancel
  cancellation cancelled cannot capacity capital card care careful cargo carriage carrier carry carton cartons cash
  casualty catalog catalogue category cause cement certain certificate certificates certification certified chain
  chairman chairperson chance change changed changes channel chapter charge charger charges charter charterer
  charterers chartering cheap check checked checking checklist chief claim claimant claimed claims class
  classification clause clauses clean clear clearance client clients clinical close closed closing clothing code codes
  cofounder collect collection colour column come comes coming comment comments commerce commercial commission
  commissioner commitment committee common communication communications comparison compensation competition complaint
  complete completed completion compliance component components comprehensive computer concern concerning condition
  conditions conference confidential confidentiality confirm confirmation confirmed congratulations connection consent
  consequence consideration consignee consignment consignor consolidated consul consultant consultation contact
  contacts container containers content contents continue contract contracting contractor contractors contracts
  contribution control controlled controller convention conversation conversion convertible copies copy copyright
  correct correction correspondence cost costs could council counsel count counter counterparty country couple courier
  course court cover coverage covered create credit creditor creditors crew criminal criteria critical crystalware
  currency current customer customers customs daily damage damaged damages data database date dated dates days
  deadline deal dealer deals death debit debt debtor december decide decided decision deck declaration declared deduct
  deduction default defect defective defects defence defendant defendants deferred definition definitions degree delay
  delayed delays delete deliver delivered deliveries delivery demand demurrage department departure deposit deposits
  depreciation deputy description design designer despatch details determination determined developer development
  deviation device devices did difference different digital direct direction directly director directors disagree
  discharge discharged discharging disclosure discount discovery discuss discussed discussion dismissal dispatch
  display dispute disputed disputes distribution distributor dividend division dock document documentary documentation
  documents does doing domestic done double down download draft drafted draught drawing drawings drive driver due
  dunnage during duties duty each earlier earnings easy economic edition education effect effective efficiency either
  elapsed electrical electronic element elevation eligible else email emails emergency employee employees employer
  employment empty enclosed end ended endorsement enforcement engagement engine engineer engineering enough enquiry
  ensure enter enterprise entire entitled entity entry environment equipment equity error escrow especially essential
  establishment estimate estimated evaluation evening event events ever every everybody everyone everything evidence
  exact exactly examination example except exception excess exchange exclusive excuse execute executed execution
  executive exempt exemption exercise exhibit exhibition existing expected expenditure expense expenses experience
  expert expiration expired expiry explain explained explanation export exporter express expression extension external
  extra fabric facilities facility fact factories factory fail failed failure false family far fault fax fee feedback
  feel fees female few figure figures file filed files filing final finally finance financial financing find findings
  fine finish finished fire firm first fiscal fixed fixture flat flight floor flooring folder follow following follows
  food for force foreign forever forget form formal format former forms formula forward forwarder forwarding found
  foundation founder four framework fraud free freight frequency friday from front fruit full fully function fund
  funding funds furniture further furthermore future fwd garment garments gear gearbox general generally get getting
  give given glassware global go goes going gone good goods got government grain gross ground group growth guarantee
  guaranteed guarantor guaranty guest guidance guide guideline guidelines had half handed handling happen happened
  hardware harmless has hatch have having head headline headquarters health hear hearing heavy height hello helmet
  help hence her here hereby herein hereinafter hereto high higher highest highly his history hold holder holders
  holding hour hours house how however human identification identity if illegal image immediate immediately impact
  implementation import important importer importers impossible improvement in incentive incident include included
  includes including income incoming incorporated incorporation increase incurred indeed indemnity independent index
  indicate individual industrial industry info inform information informed initial initially injury inland inquiry
  inside inspection inspector install installation installment instalment instead institution instruction instructions
  instrument insurance insured insurer intellectual intended interest interested interim interior intern internal
  international internet interview introduction inventory investigation investment investor investors invitation
  invoice invoices involved is issue issued issues it item items its itself jacket job joint journal journey judgement
  judgment july jurisdiction just keep keyboard kickoff kilogram kind kindly know knowledge known label labels labour
  land landing language large last late later latest launch lawful lawn laws lawyer lawyers laycan laytime lead leader
  leadership leading learn lease least leather leave lecturer legal legislation lender length less lessee lessor let
  letter letterhead letters level levels liabilities liability liable licence license licensed licensee licensor lid
  lien life lighterage like likely limit limitation limited line lines link liquidated liquidation liquidity list
  listed litigation live load loaded loading loan local located location lock logistics logs look looking loss losses
  lost lot lots lounge lower lowest lump lunch machine machines made mail mailing main maintenance maj make makes
  making male manage managed management manager managers managing mandatory manifest manner manual manufacture
  manufactured manufacturer manufacturing many margin marine marked market marketing marking married material
  materials matter matters maturity maximum mean means measure measurement measures meat media mediation medical
  medium meeting meetings member members memo memorandum mention mentioned merchandise merely merger message messages
  met metal method metric middle might milestone million mine minimum minor minute minutes missing mistake mobile mode
  model modification monday money monitor monitoring month monthly months mooring more moreover mortgage most mostly
  motor motors mould moulds move movement mower much multiple must mutual name named names national nature near
  necessary need needed needs negotiable negotiation negotiations neither net network never new news next nice no
  nobody nominal nominee none nor normal notary note noted notes nothing notice notices notification notified notify
  november now nowhere number numbers nylon object objection obligation obligations obtain obvious occupation occur
  occurred october of off offer offered offers offhire office officer officers official often ok okay old on once one
  online only open opened opening operate operating operation operations operator opinion opportunity opposite option
  optional options oral order ordered orders ordinary ore organization original originals other others otherwise our
  out outer outlet output outside outstanding over overall overdue overtime own owned owner owners ownership package
  packages packaging packed packet packing paid pallet pallets panel paper papers paragraph paralegal part partial
  participant participants particular particulars parties partner partners partnership parts party pass passed
  passenger passport past patent patents patient pay payable payee payer paying payment payments payroll pcs penalties
  penalty pending pension people percent percentage perfect performance perhaps period permanent permission permit
  person personal personnel phase phone photo photos physical pick picture piece pieces place placed plaintiff plan
  plans plant plastic plates platform play please plus plywood point points police policies policy political polyester
  pork port portal portfolio ports position positions possession possible post posted postponed potential practice
  preamble preferred preliminary premises premium preparation prepare prepared prepayment presence present
  presentation president press pressure previous primary principal printed printer prior priority private probably
  problem problems procedure procedures proceed proceeding proceedings process processing procurement produce produced
  producer product production products professional professor profit profits program programme progress project
  projects promise promissory promotion prompt proof proper properly property proposal proposals proposed prosecution
  protection protest protocol prototype prove provide provided provider provision provisional provisions proxy public
  publication published pull pulp pump pumps purchase purchased purchaser purchases purpose purposes pursuant push put
  qualified quality quantities quantity quarter quarterly quay question questions quick quickly quiet quit quite quota
  quotation quote quoted rate rates rather ratio raw reach reached read reader ready real really reason reasonable
  reasons receipt receipts receivable receive received receiver receivers receiving recent recently recipient
  recommend recommendation reconciliation record recorded records recover recovery redelivery reduce reduced reduction
  refer reference references referred refund refusal refuse refused regard regarding regardless regards register
  registered registrar registration registry regular regulation regulations regulatory reimbursement reinsurance
  reject rejected rejection related relation relationship release released relevant reliable relief remain remaining
  remains remark remarks remedies remedy remember remind reminder remittance remote removal remove removed renewal
  rent rental repair repairs repayment repeat replace replaced replacement replied reply report reported reporting
  reports representation representative representatives representing request requested requests require required
  requirement requirements research reservation reserve reserved resident residential resignation resolution resolved
  resort resource resources respect respective respond respondent respondents response responsibility responsible rest
  restaurant restricted restriction result results resume retail retained retainer retention return returned returns
  revenue review reviewed revised revision right rights rising risk risks road role room rooms root round route
  routine royalty rubber rule rules run running safe safety said salary sale sales same sample samples satisfaction
  satisfied saturday save saved saving savings says scale scan scanned schedule scheduled scheme scope screen
  screenshot screw seafarer seafood seal sealed seaport search season seat second secondary secretary section sections
  secured securities security seems seen selected selection self sell seller sellers selling semi send sender sending
  senior sent sentence separate separately september serial series serious served server service services session set
  settle settled settlement several severance shall share shared shareholder shareholders shares sheet sheets shift
  shipment shipments shipped shipper shippers shipping shoes shop short shortage shortly should show showing shown
  shows side sides sight sign signatory signature signatures signed significant signing similar simple since sincerely
  single sir sirs site situation size sizes skill slight slow social socket sofa software sold solicitor solution some
  somebody someone something sometimes soon sorry sort source soybean soybeans spare special specialist specific
  specification specifications specified speech speed spend sponsor spot staff stage stamp stamped stamps standard
  standards standing start started starting state stated statement statements states station statistics status statute
  stay step steps stevedore stevedores still stock stocks stop stopped storage store stored stores stowage strategic
  strategy strictly strike strong structure student study subject submission submit submitted subsequent subsidiary
  substance substitute success successful such sufficient suggest suggested suggestion suitable summary summons sunday
  supervisor supplement supplementary supplier suppliers supplies supply support supported supposed sure surface
  surveillance survey surveyor surveyors suspended suspension sweater switch system systems table tableware take taken
  takes taking talk tangible tanker target tariff task tasks tax taxable taxes taxi team teams technical technician
  technique technology telephone telex tell temperature template temporary tenancy tenant tender tentative term
  terminal terminate terminated termination terms territory test tested testimony testing tests text than thank thanks
  that the their them themselves then there thereafter therefore thereof these they thing things think third this
  those though thousand thread three through throughout thursday thus ticket tight tiles till timber time times
  timesheet title today together told tolerance tomorrow tonnage tonne tonnes took tool tools top total totally touch
  tour toward towards track tracking trade trademark trademarks trading traffic trailer trainee training transaction
  transactions transcript transfer transferee transferor transferred transit translated translation translator
  transport transportation travel treasurer treasury treatment trial tribunal trip trouble trousers truck trustee try
  trying tuesday turn turnover twice two type types typical ultimate unable unacceptable unconditional under
  undersigned understand understanding understood undertaking underwriter unfortunately uniform unit units universal
  unknown unless unlimited until unused up update updated updates upload upon upper urgent usage use used useful user
  users using usual usually utility vacant vacation valid validation validity valuable valuation value values valve
  variation various vegetable vegetables vehicle vehicles vendor vendors veneer venture verification verified verify
  version very vessel vessels via vice view violation virtual visa visit visitor visual voice void volume voluntary
  volunteer vote voucher voyage wage wages waiting waive waived waiver walk want wanted warehouse warehousing warning
  warrant warranties warranty was waste watch water waterproof way ways we weather website wednesday week weekend
  weekly weeks weight weights welcome well went were what whatever wheat when whenever where whereas whereby wherein
  whether which while who whoever whole wholesale whom whose why wide width window wire wiring wish with withdrawal
  withdrawn within without witness witnesses wooden word words work worked worker workers working works workshop world
  would write writing written wrong yard year yearly years yes yesterday your yours yourself zero zip zone dear hi bosun regional stainless steel
  capt mob tel fax attn voy tbn tba usd rmb eur hkd cif fob cfr exw fyi asap pls thks rgds brgds mgr dept anyway
  should per boss auntie uncle cc founder founders project english chinese
`),
)

/**
 * The list is written in lower case, so the word is lowered first: Minimum and MINIMUM both find
 * minimum. Only the exact form counts, and a plural must stand in the list itself, as invoices
 * does beside invoice. findGivenNames leans on this through readFirstName: in Dear Okafor the
 * first word is found here, so nobody called Dear Okafor is taken for a stranger. A word added to
 * the list therefore stops being a first name there. With grace in it, Grace Okafor would no
 * longer be told apart from a known Chinedu Okafor. That is why april, may, june, will, grace,
 * bill and price are missing and findPhrases looks at their surroundings instead.
 */
export const isEnglishWord = (word: string) => ENGLISH.has(word.toLowerCase())

/** What English says with words that are names too: 16 May 2024, Will you, Grace Period. Below May 2024-03-19 somebody writes. */
export const findPhrases = (text: string): readonly string[] => text.match(PHRASES) ?? []

/**
 * Only the months that are also names, and that the word list above leaves out. The group keeps
 * the alternatives together where PHRASES puts them between other parts: without it the bars would
 * cut the whole pattern into pieces, and a bare May would match anywhere. The capital is required,
 * since PHRASES has no flag for ignoring case: the verb in "it may 2024" is no month, and neither
 * is MAY in capitals.
 */
const MONTH = '(?:April|May|June)'
/**
 * A year from 1900 to 2099 that ends there. The lookahead turns away a year that begins a date in
 * figures, because the May before it is then somebody's signature and not a month: 2024-03-19,
 * 2024/3/19, 2024年3月 and 2024.3.19 all fail. A dot counts only with a digit behind it, so May
 * 2024. at the end of a sentence still passes. A further digit fails too, as in 20245. The
 * lookahead takes nothing into the match, which ends with the year. Backslashes are doubled
 * because this is a string that goes into a RegExp.
 */
const YEAR = '(?:19|20)\\d\\d(?![\\d/年-]|[.]\\d)'
/**
 * The first line takes 16 May 2024, 3rd June, 2025 and May 16, 2024. A day and month without a
 * year need punctuation, a line's end, the end of the text or a small letter behind them: "16
 * May." passes, but 16 May Chen does not, as a name may begin there. The next takes in May or
 * mid-June, but not in Mayfair. Will you passes and Will young does not. Bill of [A-Z] stops after
 * one capital, so Bill of Lading gives Bill of L, which covers the Bill. The g flag makes match
 * return whole phrases, repeated ones included, instead of the first with its groups.
 */
const PHRASES = new RegExp(
  `(?<!\\d)\\d{1,2}(?:st|nd|rd|th)? ${MONTH}(?:,? ${YEAR}|(?=[.,;)\\n]|$| [a-z]))|${MONTH}(?: \\d{1,2}(?:st|nd|rd|th)?,)? ${YEAR}|` +
    `(?<![a-z])(?:in|until|since|early|mid|late|end of|last|next|this)[ -]${MONTH}(?![a-z])|` +
    '(?<![A-Za-z])(?:May|Will) (?:I|we|you|it|they)(?![a-z])|' +
    'Grace Period|Trade ?Mark|(?:Exercise|Purchase|Contract|Market|Strike|Unit) Price|Bill of [A-Z]',
  'g',
)
