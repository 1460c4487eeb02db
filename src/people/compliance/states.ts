/** The websites of a state's agencies. A missing address means that the labor agency handles the matter. */
type StateComplianceSources = {
  /**
   * Goes unchanged into the titles of the five generated checklist items and into their default
   * link texts, and is also the label in US_STATES and the result of usStateName. Changing it thus
   * changes the checklist, the options and the employee header together. For Texas the titles read
   * "Texas new-hire reporting", "Texas required posters" and so on.
   */
  name: string;
  /**
   * Required, because it is the last resort for the four optional addresses as well as the link of
   * the labor agency item. Alabama, Kansas, South Dakota and Vermont have nothing else, so all
   * five of their generated items open this one address.
   */
  laborUrl: string;
  /**
   * Set where another agency than the labor one takes the reports of new hires. Idaho, for
   * example, leaves it out, so its new-hire item opens the labor address but still carries the
   * default new-hire text. The address and the text are chosen separately: setting one does not
   * supply the other.
   */
  newHireUrl?: string;
  /** The text of the link to `newHireUrl`. The default is "{name} new-hire reporting". */
  newHireLabel?: string;
  /**
   * Falls back to the labor address and not to `newHireUrl`. That is why Arizona, Arkansas and
   * Ohio, among others, repeat the same address in both fields: without the second copy, their
   * unemployment item would open the labor agency. Texas leaves this out, so its unemployment item
   * opens the labor address although its new-hire item goes elsewhere.
   */
  unemploymentUrl?: string;
  /**
   * Independent of the other optional addresses. Connecticut sets only this one, so its workers’
   * compensation item opens a separate site while the new-hire, unemployment and posters items
   * open the labor address. New York sets this and the new-hire address, which leaves unemployment
   * and posters to the labor agency.
   */
  workersCompUrl?: string;
  /**
   * California alone sets this; for the other states and the District of Columbia the posters item
   * opens the labor address. Giving another state its own posters page takes no more than this
   * field in its entry, since the checklist already prefers it when present.
   */
  postersUrl?: string;
};

/** The 50 states and the District of Columbia by postal code, in the order of their names. */
export const STATE_COMPLIANCE_AGENCIES = new Map(
  Object.entries<StateComplianceSources>({
    AL: { name: 'Alabama', laborUrl: 'https://labor.alabama.gov' },
    AK: {
      name: 'Alaska',
      laborUrl: 'https://labor.alaska.gov',
      newHireUrl: 'https://childsupport.alaska.gov',
      newHireLabel: 'Alaska employer services',
    },
    AZ: {
      name: 'Arizona',
      laborUrl: 'https://www.azica.gov',
      newHireUrl: 'https://des.az.gov',
      unemploymentUrl: 'https://des.az.gov',
    },
    AR: {
      name: 'Arkansas',
      laborUrl: 'https://labor.arkansas.gov',
      newHireUrl: 'https://dws.arkansas.gov',
      unemploymentUrl: 'https://dws.arkansas.gov',
    },
    CA: {
      name: 'California',
      laborUrl: 'https://www.dir.ca.gov',
      newHireUrl: 'https://edd.ca.gov/en/payroll_taxes/new_hire_reporting/',
      unemploymentUrl: 'https://edd.ca.gov',
      workersCompUrl: 'https://www.dir.ca.gov/dwc/',
      postersUrl: 'https://www.dir.ca.gov/wpnodb.html',
      newHireLabel: 'EDD New Employee Registry',
    },
    CO: { name: 'Colorado', laborUrl: 'https://cdle.colorado.gov', newHireUrl: 'https://childsupport.state.co.us' },
    CT: { name: 'Connecticut', laborUrl: 'https://portal.ct.gov/dol', workersCompUrl: 'https://portal.ct.gov/wcc' },
    DE: { name: 'Delaware', laborUrl: 'https://labor.delaware.gov', newHireUrl: 'https://dhss.delaware.gov' },
    DC: {
      name: 'District of Columbia',
      laborUrl: 'https://does.dc.gov',
      newHireUrl: 'https://cssd.dc.gov',
      newHireLabel: 'DC new-hire reporting',
    },
    FL: {
      name: 'Florida',
      laborUrl: 'https://www.floridajobs.org',
      newHireUrl: 'https://floridarevenue.com',
      unemploymentUrl: 'https://floridarevenue.com',
      workersCompUrl: 'https://www.myfloridacfo.com',
      newHireLabel: 'Florida New Hire Reporting',
    },
    GA: {
      name: 'Georgia',
      laborUrl: 'https://dol.georgia.gov',
      newHireUrl: 'https://childsupport.georgia.gov',
      workersCompUrl: 'https://sbwc.georgia.gov',
    },
    HI: {
      name: 'Hawaii',
      laborUrl: 'https://labor.hawaii.gov',
      newHireUrl: 'https://ag.hawaii.gov/csea/',
      unemploymentUrl: 'https://labor.hawaii.gov/ui/',
      workersCompUrl: 'https://labor.hawaii.gov/dcd/',
    },
    ID: { name: 'Idaho', laborUrl: 'https://www.labor.idaho.gov', workersCompUrl: 'https://iic.idaho.gov' },
    IL: {
      name: 'Illinois',
      laborUrl: 'https://labor.illinois.gov',
      newHireUrl: 'https://ides.illinois.gov',
      unemploymentUrl: 'https://ides.illinois.gov',
      workersCompUrl: 'https://iwcc.illinois.gov',
    },
    IN: {
      name: 'Indiana',
      laborUrl: 'https://www.in.gov/dol/',
      newHireUrl: 'https://www.in.gov/dcs/',
      unemploymentUrl: 'https://www.in.gov/dwd/',
      workersCompUrl: 'https://www.in.gov/wcb/',
    },
    IA: {
      name: 'Iowa',
      laborUrl: 'https://workforce.iowa.gov',
      newHireUrl: 'https://hhs.iowa.gov',
      workersCompUrl: 'https://dial.iowa.gov',
    },
    KS: { name: 'Kansas', laborUrl: 'https://www.dol.ks.gov' },
    KY: {
      name: 'Kentucky',
      laborUrl: 'https://elc.ky.gov',
      newHireUrl: 'https://www.chfs.ky.gov',
      unemploymentUrl: 'https://kcc.ky.gov',
    },
    LA: { name: 'Louisiana', laborUrl: 'https://www.laworks.net', newHireUrl: 'https://www.dcfs.louisiana.gov' },
    ME: {
      name: 'Maine',
      laborUrl: 'https://www.maine.gov/labor/',
      newHireUrl: 'https://www.maine.gov/dhhs/',
      unemploymentUrl: 'https://www.maine.gov/unemployment/',
      workersCompUrl: 'https://www.maine.gov/wcb/',
    },
    MD: {
      name: 'Maryland',
      laborUrl: 'https://labor.maryland.gov',
      newHireUrl: 'https://dhs.maryland.gov',
      workersCompUrl: 'https://www.wcc.state.md.us',
    },
    MA: {
      name: 'Massachusetts',
      laborUrl: 'https://www.mass.gov/orgs/executive-office-of-labor-and-workforce-development',
      newHireUrl: 'https://www.mass.gov/orgs/massachusetts-department-of-revenue',
      unemploymentUrl: 'https://www.mass.gov/orgs/department-of-unemployment-assistance',
      workersCompUrl: 'https://www.mass.gov/orgs/department-of-industrial-accidents',
    },
    MI: {
      name: 'Michigan',
      laborUrl: 'https://www.michigan.gov/leo',
      newHireUrl: 'https://www.michigan.gov/mdhhs',
      unemploymentUrl: 'https://www.michigan.gov/uia',
      workersCompUrl: 'https://www.michigan.gov/leo/bureaus-agencies/wdca',
    },
    MN: {
      name: 'Minnesota',
      laborUrl: 'https://www.dli.mn.gov',
      newHireUrl: 'https://dcyf.mn.gov',
      unemploymentUrl: 'https://www.uimn.org',
    },
    MS: {
      name: 'Mississippi',
      laborUrl: 'https://mdes.ms.gov',
      newHireUrl: 'https://www.mdhs.ms.gov',
      workersCompUrl: 'https://mwcc.ms.gov',
    },
    MO: { name: 'Missouri', laborUrl: 'https://labor.mo.gov', newHireUrl: 'https://dss.mo.gov' },
    MT: {
      name: 'Montana',
      laborUrl: 'https://dli.mt.gov',
      newHireUrl: 'https://dphhs.mt.gov',
      unemploymentUrl: 'https://uid.dli.mt.gov',
      workersCompUrl: 'https://erd.dli.mt.gov',
    },
    NE: {
      name: 'Nebraska',
      laborUrl: 'https://dol.nebraska.gov',
      newHireUrl: 'https://dhhs.ne.gov',
      workersCompUrl: 'https://www.newcc.gov/',
    },
    NV: {
      name: 'Nevada',
      laborUrl: 'https://labor.nv.gov',
      newHireUrl: 'https://detr.nv.gov',
      unemploymentUrl: 'https://detr.nv.gov',
      workersCompUrl: 'https://dir.nv.gov',
    },
    NH: {
      name: 'New Hampshire',
      laborUrl: 'https://www.dol.nh.gov',
      newHireUrl: 'https://www.nhes.nh.gov',
      unemploymentUrl: 'https://www.nhes.nh.gov',
    },
    NJ: { name: 'New Jersey', laborUrl: 'https://www.nj.gov/labor/', newHireUrl: 'https://www.njchildsupport.gov' },
    NM: {
      name: 'New Mexico',
      laborUrl: 'https://www.dws.state.nm.us',
      newHireUrl: 'https://www.hca.nm.gov',
      workersCompUrl: 'https://workerscomp.nm.gov',
    },
    NY: {
      name: 'New York',
      laborUrl: 'https://dol.ny.gov',
      newHireUrl: 'https://www.tax.ny.gov',
      workersCompUrl: 'https://www.wcb.ny.gov',
    },
    NC: {
      name: 'North Carolina',
      laborUrl: 'https://www.labor.nc.gov',
      newHireUrl: 'https://www.ncdhhs.gov',
      unemploymentUrl: 'https://www.des.nc.gov',
      workersCompUrl: 'https://www.ic.nc.gov',
    },
    ND: {
      name: 'North Dakota',
      laborUrl: 'https://www.nd.gov/labor/',
      newHireUrl: 'https://www.hhs.nd.gov',
      unemploymentUrl: 'https://www.jobsnd.com',
      workersCompUrl: 'https://www.workforcesafety.com',
    },
    OH: {
      name: 'Ohio',
      laborUrl: 'https://com.ohio.gov',
      newHireUrl: 'https://jfs.ohio.gov',
      unemploymentUrl: 'https://jfs.ohio.gov',
      workersCompUrl: 'https://www.bwc.ohio.gov',
    },
    OK: {
      name: 'Oklahoma',
      laborUrl: 'https://oklahoma.gov/labor.html',
      newHireUrl: 'https://oklahoma.gov/oesc.html',
      unemploymentUrl: 'https://oklahoma.gov/oesc.html',
      workersCompUrl: 'https://www.wcc.ok.gov',
    },
    OR: {
      name: 'Oregon',
      laborUrl: 'https://www.oregon.gov/boli',
      newHireUrl: 'https://www.doj.state.or.us',
      unemploymentUrl: 'https://www.oregon.gov/employ',
      workersCompUrl: 'https://wcd.oregon.gov',
    },
    PA: {
      name: 'Pennsylvania',
      laborUrl: 'https://www.pa.gov/agencies/dli',
      newHireUrl: 'https://www.pacareerlink.pa.gov',
      unemploymentUrl: 'https://www.uc.pa.gov',
    },
    RI: { name: 'Rhode Island', laborUrl: 'https://dlt.ri.gov', newHireUrl: 'https://ocss.ri.gov' },
    SC: {
      name: 'South Carolina',
      laborUrl: 'https://llr.sc.gov',
      newHireUrl: 'https://dss.sc.gov',
      unemploymentUrl: 'https://dew.sc.gov',
      workersCompUrl: 'https://wcc.sc.gov',
    },
    SD: { name: 'South Dakota', laborUrl: 'https://dlr.sd.gov' },
    TN: { name: 'Tennessee', laborUrl: 'https://www.tn.gov/workforce', newHireUrl: 'https://www.tn.gov/humanservices' },
    TX: {
      name: 'Texas',
      laborUrl: 'https://www.twc.texas.gov',
      newHireUrl: 'https://www.texasattorneygeneral.gov',
      workersCompUrl: 'https://www.tdi.texas.gov',
      newHireLabel: 'Texas Employer New Hire Reporting',
    },
    UT: {
      name: 'Utah',
      laborUrl: 'https://laborcommission.utah.gov',
      newHireUrl: 'https://jobs.utah.gov',
      unemploymentUrl: 'https://jobs.utah.gov',
    },
    VT: { name: 'Vermont', laborUrl: 'https://labor.vermont.gov' },
    VA: {
      name: 'Virginia',
      laborUrl: 'https://doli.virginia.gov',
      newHireUrl: 'https://www.dss.virginia.gov',
      unemploymentUrl: 'https://www.vec.virginia.gov',
      workersCompUrl: 'https://workcomp.virginia.gov',
    },
    WA: {
      name: 'Washington',
      laborUrl: 'https://lni.wa.gov',
      newHireUrl: 'https://www.dshs.wa.gov',
      unemploymentUrl: 'https://esd.wa.gov',
    },
    WV: {
      name: 'West Virginia',
      laborUrl: 'https://labor.wv.gov',
      newHireUrl: 'https://bcse.wv.gov/bcse-employer-resource-center/wv-new-hire-reporting',
      unemploymentUrl: 'https://workforcewv.org',
      workersCompUrl: 'https://www.wvinsurance.gov',
    },
    WI: {
      name: 'Wisconsin',
      laborUrl: 'https://dwd.wisconsin.gov',
      unemploymentUrl: 'https://dwd.wisconsin.gov/ui/',
      workersCompUrl: 'https://dwd.wisconsin.gov/wc/',
    },
    WY: { name: 'Wyoming', laborUrl: 'https://dws.wyo.gov', newHireUrl: 'https://dfs.wyo.gov' },
  }),
);

/**
 * The same states as value and label pairs, the shape that the select options of the documents tab
 * have as well. The list is built once, when the module loads, and nothing sorts it:
 * Object.entries, the Map and the spread all keep the order in which the entries are written. A
 * new entry must therefore be put in its place by name, not by code; Alaska (AK) follows Alabama
 * (AL), and Arizona (AZ) comes before Arkansas (AR).
 */
export const US_STATES = [...STATE_COMPLIANCE_AGENCIES].map(([value, { name }]) => ({ value, label: name }));

/**
 * Turns a stored code into a name for display and accepts any letter case, unlike
 * complianceChecklist: both "ny" and "NY" give "New York". Text that matches no code comes back as
 * it was passed, not upper-cased, so "Ontario" stays "Ontario" and an empty string stays empty.
 * Spaces are not removed here, so " NY" would come back unchanged; EmployeeDetail trims the value
 * before the call for this reason.
 */
export const usStateName = (code: string) => STATE_COMPLIANCE_AGENCIES.get(code.toUpperCase())?.name ?? code;
