// node check_models.js FILE.glb...: one line for each model; fails on the validator's errors and on broken budgets.
const fs = require('fs');
const path = require('path');
const validator = require(path.resolve('build/art/node_modules/gltf-validator'));

const BUDGETS = {                       // by folder of assets/
  dolls: {triangles: 7000, draws: 5, kilobytes: 900},
  clothes: {triangles: 2000, draws: 2, kilobytes: 450},
  'clothes/hats': {triangles: 1200, draws: 1, kilobytes: 40},
  'clothes/hair': {triangles: 1200, draws: 1, kilobytes: 40},
  'clothes/faces': {triangles: 1200, draws: 1, kilobytes: 40},
  rooms: {triangles: 25000, draws: 12, kilobytes: 2500},
  props: {triangles: 1500, draws: 8, kilobytes: 60},
  'props/potions': {triangles: 3000, draws: 8, kilobytes: 80},                // each has a mark, and foam
  clips: {triangles: 1, draws: 1, kilobytes: 1000},
  'rooms/house/house.glb': {triangles: 60000, draws: 60, kilobytes: 2500},    // seven rooms in one
  'rooms/house/garden.glb': {triangles: 25000, draws: 24, kilobytes: 2500},   // parts of which few are ever seen together
  'rooms/house/treetops.glb': {triangles: 25000, draws: 24, kilobytes: 2500},
};

// What the game looks up in a doll.
const SPINE = 'Root_skn/Spine_01_skn/Spine_02_skn/Spine_03_skn';
const DOLL_NODES = [
  `${SPINE}/Neck_skn/Head_skn/Eye_L_skn`, `${SPINE}/Neck_skn/Head_skn/Eye_R_skn`, 'Root_skn/Hips_skn', 'Clav_L_skn',
  'Clav_R_skn', 'Hair_01_skn', 'Spine_01_jnt', 'Prop_L_jnt', 'Prop_R_jnt', 'Body', 'Head', 'Tail',
];

function documentOf(file) {
  const bytes = fs.readFileSync(file);
  return JSON.parse(bytes.toString('utf8', 20, 20 + bytes.readUInt32LE(12)));
}

function dollFaults(file) {
  const {nodes, meshes} = documentOf(file);
  const pathOf = index => {
    const parent = nodes.findIndex(node => (node.children || []).includes(index));
    return (parent < 0 ? '' : pathOf(parent)) + '/' + nodes[index].name;
  };
  const paths = nodes.map((_, index) => pathOf(index));
  const faults = DOLL_NODES.filter(wanted => !paths.some(p => p.endsWith('/' + wanted))).map(wanted => `no ${wanted}`);
  if (meshes[0].name !== 'Body' || meshes[0].primitives.length !== 1) faults.push('Body must be first, of one material');
  return faults;
}

// A clip is known by its name alone, whichever script makes it.
function clipFaults(file) {
  const clipsOf = other => documentOf(path.join(path.dirname(file), other)).animations.map(clip => clip.name);
  const others = fs.readdirSync(path.dirname(file)).filter(other => other.endsWith('.glb') && other !== path.basename(file));
  const own = clipsOf(path.basename(file));
  return others.flatMap(other => clipsOf(other).filter(name => own.includes(name)).map(name => `${name} is also in ${other}`));
}

// Dolls and garments are made for one numbering of the body's triangles.
function bodyVersion(file) {
  const node = documentOf(file).nodes.find(n => n.extras && n.extras.body);
  return node && node.extras.body;
}

async function check(file) {
  const bytes = new Uint8Array(fs.readFileSync(file));
  const readBeside = uri => fs.promises.readFile(path.join(path.dirname(file), decodeURIComponent(uri)));
  const report = await validator.validateBytes(bytes, {
    uri: path.basename(file),
    externalResourceFunction: async uri => new Uint8Array(await readBeside(uri)),
  });
  const found = {
    triangles: report.info.totalTriangleCount,
    draws: report.info.drawCallCount,
    kilobytes: Math.ceil(bytes.length / 1024),
  };
  const name = path.relative('assets', file);
  const faults = report.issues.messages.filter(m => m.severity === 0).slice(0, 5).map(m => `${m.message} ${m.pointer}`);
  const budget = BUDGETS[name] || BUDGETS[path.dirname(name)] || BUDGETS[name.split(path.sep)[0]] || {};
  for (const what of Object.keys(found))
    if (found[what] > budget[what]) faults.push(`${found[what]} ${what}, at most ${budget[what]}`);
  if (name.startsWith('dolls')) faults.push(...dollFaults(file));
  if (name.startsWith('clips')) faults.push(...clipFaults(file));
  const version = bodyVersion(file);
  if (version && version !== bodyVersion('assets/dolls/velvetine/velvetine.glb'))
    faults.push('made for another body: build all dolls and clothes anew');
  for (const resource of report.info.resources || [])
    if (resource.image && Math.max(resource.image.width, resource.image.height) > 1024)
      faults.push(`a picture of ${resource.image.width} x ${resource.image.height}, at most 1024`);
  console.log(`${name.padEnd(44)} ${String(found.triangles).padStart(6)} triangles ${String(found.draws).padStart(3)} draws ` +
              `${String(found.kilobytes).padStart(5)} KB`);
  faults.forEach(fault => console.log('    FAULT ' + fault));
  return faults.length;
}

(async () => {
  let faults = 0;
  for (const file of process.argv.slice(2)) faults += await check(file);
  process.exit(faults ? 1 : 0);
})();
