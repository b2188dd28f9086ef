/*
 * Collects the pairs of English and French texts from the interface's sources and holds them
 * against spelling rules, each a pattern that matches a fault. The sources are parsed, not run.
 * The pairs are gathered once, before the tests, and the paths are relative to the folder that
 * holds `ui`.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import ts from 'typescript';
import { expect, test } from 'vitest';

/** The source files of the interface that hold texts in both languages. */
const files = readdirSync('ui', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .map((file) => ({ file, source: readFileSync(join('ui', file), 'utf8') }))
  .filter(({ source }) => /\bText\b|defineTexts/.test(source));

/** All pairs of texts: two string literals in one array. */
function pairsIn({ file, source }: (typeof files)[number]): { file: string; pair: [string, string] }[] {
  const pairs: { file: string; pair: [string, string] }[] = [];
  const visit = (node: ts.Node) => {
    // Goes by shape alone: two string literals in an array count as a pair, whatever they are for.
    // A template with a `${}` in it doesn't.
    if (ts.isArrayLiteralExpression(node) && node.elements.length === 2) {
      const [english, french] = node.elements;
      if (english && french && ts.isStringLiteralLike(english) && ts.isStringLiteralLike(french))
        pairs.push({ file, pair: [english.text, french.text] });
    }
    ts.forEachChild(node, visit);
  };
  visit(ts.createSourceFile(file, source, ts.ScriptTarget.Latest));
  return pairs;
}

const pairs = files.flatMap(pairsIn);

// "1 kt" passes but "21 kt" doesn't, since `\b1 ` needs the 1 to stand alone.
test.each<[rule: string, fault: RegExp, language: 'French' | 'both']>([
  [
    'a blank stands before : ; ! ? » and after «',
    /[\p{L}\d)}”%][;!?»]|[\p{L})}”%]:(?=\s|$)|«(?!\s)/u,
    'French',
  ],
  [
    'a blank stands before %, and between a figure and its unit',
    /[\d}](?:%|(?:m|h|km|hPa)(?![\p{L}\d]))/u,
    'French',
  ],
  ['the apostrophe is ’', /\p{L}'[\p{L}{«]/u, 'French'],
  ['knots are kts', /(?<![\p{L}{]|\b1 )(?:kn|kt|nds?)(?![\p{L}}])/u, 'both'],
  ['nautical miles are NM', /(?<![\p{L}{])nm(?![\p{L}}])/u, 'both'],
])('in all texts %s', (_, fault, language) => {
  expect(pairs.length).toBeGreaterThan(4000); // otherwise the texts weren't found
  // The patterns have no `g` flag, so `test` starts each text from its beginning.
  const isWrong = ([english, french]: [string, string]) =>
    fault.test(french) || (language === 'both' && fault.test(english));
  // Comparing with an empty list makes a failure show the file and both texts.
  expect(pairs.filter(({ pair }) => isWrong(pair))).toEqual([]);
});
