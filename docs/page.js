// The program opens the manual as "#night" while its own window is red. The page in the other language follows.
const red = document.getElementById('red');
const otherLanguage = document.querySelector('a[hreflang]');
const follow = () => {
  otherLanguage.hash = red.checked ? 'night' : '';
};
red.checked = location.hash === '#night';
red.addEventListener('change', follow);
follow();
