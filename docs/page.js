// The program opens the manual as "#night" while its own window is red. The page in the other language follows.
const red = document.getElementById('red');
const otherLanguage = document.querySelector('a[hreflang]');
const follow = () => {
  otherLanguage.hash = red.checked ? 'night' : '';
};
red.checked = location.hash === '#night';
red.addEventListener('change', follow);
follow();

// Beside the text the contents follow the reader, and show the sections of the page that he reads.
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
