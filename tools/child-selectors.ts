/**
 * Tailwind wraps the selectors of `*:`, `space-y` and `divide` whole in `:is()` or `:where()`. A browser then tries each
 * of them on every element. With the parent's class in front, it skips those whose class no ancestor has.
 * The elements that match and the specificity stay the same.
 */
export const parentFirst = (selector: string) =>
  selector
    .replace(/^:where\(([^,]+?)\s*>\s*(:not\(:last-child\))\)$/, ':where($1) > :where($2)')
    .replace(/^:is\((\.(?:\\.|[\w-])+)\s*>\s*\*\)/, '$1 > *');

/** The PostCSS plugin that applies `parentFirst` to the style sheet. */
export const childSelectors = {
  postcssPlugin: 'child-selectors',
  Rule(rule: { selectors: string[] }) {
    rule.selectors = rule.selectors.map(parentFirst);
  },
};
