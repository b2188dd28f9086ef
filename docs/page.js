// In night mode the program opens the manual with "#night", which shows it in red. The link to the other language keeps this.
const red = document.getElementById('red');
const otherLanguage = document.querySelector('a[hreflang]');
const updateLanguageLink = () => {
  otherLanguage.hash = red.checked ? 'night' : '';
};
red.checked = location.hash === '#night';
red.addEventListener('change', updateLanguageLink);
updateLanguageLink();

// Marks the page that is being read in the table of contents, and scrolls there. In a wide window this also unfolds its
// sections.
const contents = document.getElementById('contents');
const pages = [...document.querySelectorAll('h3')];
let current;
const markCurrent = () => {
  const page = pages.findLast((title) => title.getBoundingClientRect().top < innerHeight / 3) ?? pages[0];
  if (page === current) return;
  current = page;
  contents.querySelector('[aria-current]')?.removeAttribute('aria-current');
  const link = contents.querySelector(`[href="#${page.id}"]`);
  link.setAttribute('aria-current', 'true');
  contents.scrollTop = link.offsetTop - contents.clientHeight / 3;
};
addEventListener('scroll', markCurrent, { passive: true });
markCurrent();
