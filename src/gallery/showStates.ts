const STATES = { hover: ':hover', pressed: ':active', focus: ':focus-visible' };

/** Lets a specimen wear a state that otherwise takes a pointer or the keyboard, by the attribute `data-shown`. */
export function showStates() {
  for (const { cssRules } of document.styleSheets) showIn(cssRules);
}

function showIn(rules: CSSRuleList) {
  for (const rule of rules) {
    if (rule instanceof CSSGroupingRule) showIn(rule.cssRules);
    if (!(rule instanceof CSSStyleRule)) continue;
    for (const [name, selector] of Object.entries(STATES)) {
      rule.selectorText = rule.selectorText.replaceAll(selector, `:is(${selector}, [data-shown="${name}"])`);
    }
  }
}
