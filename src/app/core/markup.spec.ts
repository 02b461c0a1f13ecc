/*
 * Feeds markup as servers, office programs and people write it through the functions that clean
 * it, and compares the result as text or as markup. Some of the cases put it into an element
 * first, so that the browser's own parser has the last word on what shows.
 */
import { plainFormatting, readReferences, withoutScripts, WrittenPipe } from './markup';
import type { Written } from './values';

// Elements are made anew, so no attribute comes along. A link is not among the plain ones and
// leaves its words to its parent, while a script loses its words as well.
it.each([
  ['a <b>bold</b><br>word', 'a <b>bold</b><br>word'],
  ['<a href="https://x.test">link</a> <img src=x onerror=alert(1)>', 'link '],
  ['<b style="color:red" onclick="x()">b</b><script>alert(1)</script>', '<b>b</b>'],
  ['5 &lt; 6 &amp; <i>7</i>', '5 &lt; 6 &amp; <i>7</i>'],
])('keeps of %s only plain formatting', (markup, kept) => {
  const holder = document.createElement('div');
  holder.append(plainFormatting(markup));
  expect(holder.innerHTML).toBe(kept);
});

// The text is parsed inside a textarea, where references are read but tags remain text.
it.each([
  ['M&uuml;ller &amp; Sons isn&#039;t here', "Müller & Sons isn't here"],
  ['a < b, <i>R&D</i> &lt;b&gt;', 'a < b, <i>R&D</i> <b>'],
])('reads %s as %s', (sent, read) => {
  expect(readReferences(sent)).toBe(read);
});

// A tag counts as one if the browser knows its name and it has an attribute, a closing slash or an
// end, or often goes without an end. So "time" without an end stays a word, and the "b" before
// "Ada" does too.
it.each<[Written, string]>([
  [2026, '2026'],
  ['Ada <ada@quill.example><br>To: us', 'Ada <ada@quill.example>To: us'],
  ['<p>See <https://quill.example/a?b=1></p>', 'See <https://quill.example/a?b=1>'],
  ['<a href="mailto:ada@quill.example">Ada</a> <o:p>5 < 6</o:p>', 'Ada 5 < 6'],
  ['Call <customer> & <none>', 'Call <customer> & <none>'],
  ['Up to <EUR 500 a month.<br />\nCall <b>Ada', 'Up to <EUR 500 a month.\nCall <b>Ada'],
  [
    'Send <link> at <time> to <sales-team>, <n/a> <?>',
    'Send <link> at <time> to <sales-team>, <n/a> <?>',
  ],
  ['a <b and c> d </3 <img src="a', 'a <b and c> d </3 <img src="a'],
  ['<order note="<b>new</b>"> &lt;customer&gt;', '<order note="<b>new</b>"> <customer>'],
  [
    '<!DOCTYPE html><TABLE><TR><TD title="a > b">1</TD></TR></TABLE><!--[if mso]><b>no</b><![endif]-->' +
      '<![if !supportLists]>2<![endif]><p>3<br/><x-note>4</x-note><div dir="ltr">5',
    '12345',
  ],
])('shows every word of %s', (markup, text) => {
  const holder = document.createElement('div');
  holder.innerHTML = new WrittenPipe().transform(markup);
  expect(holder.textContent).toBe(text);
});

// Web addresses get "_blank" even over a target of their own. A mailto link keeps its address and
// gets no target.
it.each([
  ['<a class="x" href="https://quill.example">', '_blank'],
  ['<A HREF=http://quill.example target="_self">', '_blank'],
  ['<a href=" //quill.example/a">', '_blank'],
  ['<a href = "https://quill.example">', '_blank'],
  ['<a href="mailto:ada@quill.example">', ''],
])('opens %s in "%s"', (markup, target) => {
  const holder = document.createElement('div');
  holder.innerHTML = new WrittenPipe().transform(`See <b>this</b>: ${markup}it</a>`);
  expect(holder.querySelector('a')!.target).toBe(target);
});

it.each([
  ['<a href="#top">Up</a> <a href="clients/open">Yours</a>', '<a>Up</a> <a>Yours</a>'],
  ['<a class="ion-page" tabindex="1" accesskey="s">Win</a>', '<a>Win</a>'],
  ['<td bgcolor="white"><font color="#000">Hi</font></td>', '<td><font>Hi</font></td>'],
  [
    '<video autoplay src="https://quill.example/a.mp4"></video>',
    '<video src="https://quill.example/a.mp4"></video>',
  ],
])('leaves the app its place, looks and quiet: %s', (markup, shown) => {
  expect(new WrittenPipe().transform(markup)).toBe(shown);
});

// Unlike in plainFormatting, style survives here. The address is compared without blanks and line
// breaks, so "java", a break and "script:" are still read as one word.
it.each([
  ['<p style="color: red">Plan<script>steal()</script></p>', '<p style="color: red">Plan</p>'],
  ['<img src="a.png" onerror="steal()">', '<img src="a.png">'],
  ['<a href=" java\nscript:steal()">Plan</a>', '<a>Plan</a>'],
  ['<iframe srcdoc="<script>steal()</script>"></iframe>', '<iframe></iframe>'],
])('pastes nothing that runs: %s', (copied, pasted) => {
  expect(withoutScripts(copied)).toBe(pasted);
});
