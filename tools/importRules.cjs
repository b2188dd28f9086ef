// dependency-cruiser reads TypeScript through version 6 of its compiler, or through swc. Without either it passes
// over every .ts file and finds nothing to say.
module.exports = { extends: '../.dependency-cruiser.cjs', options: { parser: 'swc' } };
