"""
Renders pictures of dishes and dining rooms for the stand-in's restaurants. Each dish is a heap of pieces that a physics
simulation drops into a bowl. The pictures are committed. Run it after a change here, with the names of changed pictures.
It needs Blender 3.4 and OpenCV (Debian: blender, python3-opencv), and a minute for each picture:

    blender --background --python tools/dishes.py -- mapo dumplings prawns-upright

Videos show dishes upright: "prawns-upright" is the same dish in portrait format.
"""

import math
import random
import sys
import tempfile
from pathlib import Path

import bpy
import cv2
from mathutils import Euler, Vector, noise

rnd = random.Random()
names = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []


def rgb(code, alpha=1.0):
    """Converts a hexadecimal sRGB colour to the linear colour space of the renderer."""
    parts = [int(code[i : i + 2], 16) / 255 for i in (1, 3, 5)]
    return (*[((c + 0.055) / 1.055) ** 2.4 if c > 0.04 else c / 12.92 for c in parts], alpha)


# Materials


def matter(light, dark=None, rough=0.35, bump=0.25, grain=6.0, soft=0.15, wet=0.5, stretch=(1, 1, 1)):
    """Creates a material that mixes two colours."""
    made = bpy.data.materials.new("matter")
    made.use_nodes = True
    nodes, links = made.node_tree.nodes, made.node_tree.links
    skin = nodes["Principled BSDF"]
    place = nodes.new("ShaderNodeTexCoord")
    mapping = nodes.new("ShaderNodeMapping")
    mapping.inputs["Scale"].default_value = stretch
    links.new(place.outputs["Object"], mapping.inputs["Vector"])
    coarse = nodes.new("ShaderNodeTexNoise")
    coarse.inputs["Scale"].default_value = grain
    coarse.inputs["Detail"].default_value = 5
    links.new(mapping.outputs["Vector"], coarse.inputs["Vector"])
    ramp = nodes.new("ShaderNodeValToRGB")
    ramp.color_ramp.elements[0].position, ramp.color_ramp.elements[1].position = 0.35, 0.65
    ramp.color_ramp.elements[0].color = rgb(dark or light)
    ramp.color_ramp.elements[1].color = rgb(light)
    links.new(coarse.outputs["Fac"], ramp.inputs["Fac"])
    # Each piece has a slightly different colour.
    chance = nodes.new("ShaderNodeObjectInfo")
    spread = nodes.new("ShaderNodeMapRange")
    spread.inputs["To Min"].default_value, spread.inputs["To Max"].default_value = 0.8, 1.15
    links.new(chance.outputs["Random"], spread.inputs["Value"])
    shade = nodes.new("ShaderNodeHueSaturation")
    links.new(spread.outputs["Result"], shade.inputs["Value"])
    links.new(ramp.outputs["Color"], shade.inputs["Color"])
    links.new(shade.outputs["Color"], skin.inputs["Base Color"])
    fine = nodes.new("ShaderNodeTexNoise")
    fine.inputs["Scale"].default_value = grain * 4
    fine.inputs["Detail"].default_value = 4
    links.new(mapping.outputs["Vector"], fine.inputs["Vector"])
    relief = nodes.new("ShaderNodeBump")
    relief.inputs["Strength"].default_value = bump
    relief.inputs["Distance"].default_value = 0.05
    links.new(fine.outputs["Fac"], relief.inputs["Height"])
    links.new(relief.outputs["Normal"], skin.inputs["Normal"])
    skin.inputs["Roughness"].default_value = rough
    skin.inputs["Clearcoat"].default_value = wet
    skin.inputs["Clearcoat Roughness"].default_value = 0.12
    skin.inputs["Subsurface"].default_value = soft
    skin.inputs["Subsurface Radius"].default_value = (0.12, 0.05, 0.03)
    skin.inputs["Subsurface Color"].default_value = rgb(light)
    return made


# Shapes: each function returns a mesh of about size 1


def solid(make, roughness=0.0, detail=2.0, bend=None):
    """Returns the mesh of a primitive, randomly dented and bent."""
    make()
    thing = bpy.context.object
    mesh = thing.data
    offset = Vector((rnd.random() * 50, rnd.random() * 50, 0))
    for corner in mesh.vertices:
        if bend:
            corner.co = bend(corner.co)
        if roughness:
            push = noise.noise(corner.co * detail + offset) * roughness
            corner.co += corner.co.normalized() * push
    bpy.data.objects.remove(thing)
    for face in mesh.polygons:
        face.use_smooth = True
    return mesh


def ball(x=1.0, y=1.0, z=1.0, roughness=0.0, detail=2.0, bend=None):
    shaped = lambda co: (lambda v: bend(v) if bend else v)(Vector((co.x * x, co.y * y, co.z * z)))
    return solid(lambda: bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=3, radius=0.5), roughness, detail, shaped)


def block(x=1.0, y=1.0, z=1.0, roundness=0.12, roughness=0.05, bend=None):
    def make():
        bpy.ops.mesh.primitive_cube_add(size=1)
        thing = bpy.context.object
        thing.scale = (x, y, z)
        bpy.ops.object.transform_apply(scale=True)
        for kind, settings in (("BEVEL", {"width": roundness, "segments": 4}), ("SUBSURF", {"levels": 2})):
            change = thing.modifiers.new(kind, kind)
            for key, value in settings.items():
                setattr(change, key, value)
            bpy.ops.object.modifier_apply(modifier=kind)

    return solid(make, roughness, 3.0, bend)


def ring(thickness=0.12, height=1.0):
    """A slice of a spring onion, an onion or a squid."""
    return solid(
        lambda: bpy.ops.mesh.primitive_torus_add(
            major_radius=0.4, minor_radius=thickness, major_segments=28, minor_segments=10
        ),
        0.08,
        2.0,
        lambda co: Vector((co.x, co.y, co.z * height)),
    )


def tube(length=1.0, thick=0.2, thin=0.05, curl=1.0, ribs=0):
    """A long shape that tapers and curls: a pepper, a prawn, a bean."""

    def bend(co):
        t = co.z + 0.5
        width = thick * (1 - t) + thin * t
        width *= min(1, 6 * t + 0.3) * (1 + (0.14 * math.sin(t * ribs * math.tau) if ribs else 0))
        angle = (t - 0.5) * curl
        radius = length / max(abs(curl), 0.01)
        return Vector(
            (
                math.sin(angle) * (radius + co.x * width * 2),
                co.y * width * 2,
                math.cos(angle) * (radius + co.x * width * 2) - radius,
            )
        )

    def make():
        bpy.ops.mesh.primitive_cylinder_add(vertices=20, radius=0.5, depth=1)
        thing = bpy.context.object
        bpy.ops.object.mode_set(mode="EDIT")
        bpy.ops.mesh.select_all(action="SELECT")
        bpy.ops.mesh.subdivide(number_cuts=14)
        bpy.ops.object.mode_set(mode="OBJECT")
        return thing

    return solid(make, 0.02, 4.0, bend)


def leaf(width=0.5, wave=0.12):
    def make():
        bpy.ops.mesh.primitive_grid_add(x_subdivisions=20, y_subdivisions=12, size=1)
        thing = bpy.context.object
        thick = thing.modifiers.new("thick", "SOLIDIFY")
        thick.thickness = 0.03
        bpy.ops.object.modifier_apply(modifier="thick")

    def bend(co):
        side = math.sin((co.x + 0.5) * math.pi) ** 0.7 if abs(co.x) < 0.5 else 0
        return Vector((co.x, co.y * side * width * 2, co.z + wave * math.sin(co.x * 7) + abs(co.y) * 0.35 * side))

    return solid(make, 0.0, 2.0, bend)


def dumpling(pleats=9):
    """A half moon with a pleated edge."""

    def bend(co):
        x, y, z = co.x * 2, co.y * 2, co.z * 2
        edge = max(0, z)
        fold = 0.05 * math.sin(x * pleats * 2) * edge
        return Vector((x * 0.62, y * (0.36 - 0.3 * edge) + fold, z * (0.3 if z < 0 else 0.36) - 0.25 * x * x * 0.4))

    return solid(lambda: bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=5, radius=0.5), 0.0, 2.0, bend)


def bun(folds=16):
    """A steamed bun with twisted folds on top."""

    def bend(co):
        x, y, z = co.x * 2, co.y * 2, co.z * 2
        angle, radius = math.atan2(y, x), math.hypot(x, y)
        top = max(0, z)
        fold = 1 - 0.09 * top * (1 + math.sin(angle * folds + radius * 5)) * min(1, radius * 3)
        height = z * 0.34 if z > 0 else z * 0.2
        return Vector((x * 0.55 * fold, y * 0.55 * fold, height + 0.08 * max(0, 0.25 - radius) * 4 * top))

    return solid(lambda: bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=5, radius=0.5), 0.0, 2.0, bend)


def whole_fish():
    """A fish on its side, with the head on the left."""

    def bend(co):
        x, y, z = co.x * 2, co.y * 2, co.z * 2
        body = 0.72 * (1 - 0.55 * max(0, x)) + (0.55 * max(0, x - 0.78) * 4.5 if x > 0.78 else 0)
        thick = 0.34 * (1 - 0.75 * max(0, x))
        return Vector((x * 2.15, y * body + 0.1 * math.sin(x * 2), z * thick))

    return solid(lambda: bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=5, radius=0.5), 0.03, 4.0, bend)


def joined(one, other, lift, *materials):
    """Joins two shapes with different materials. The second one is a little higher."""
    both = bpy.data.meshes.new("joined")
    start = len(one.vertices)
    both.from_pydata(
        [c.co[:] for c in one.vertices] + [(c.co.x, c.co.y, c.co.z + lift) for c in other.vertices],
        [],
        [tuple(f.vertices) for f in one.polygons] + [tuple(v + start for v in f.vertices) for f in other.polygons],
    )
    for material in materials:
        both.materials.append(material)
    for index, face in enumerate(both.polygons):
        face.use_smooth = True
        face.material_index = int(index >= len(one.polygons))
    return both


def egg_half():
    """A boiled egg, cut in half."""
    white = matter("#fffdf8", "#faf2e4", rough=0.25, bump=0, soft=0.5)
    yolk = matter("#ffab1f", "#f58a0c", rough=0.2, bump=0.1, soft=0.4, wet=0.8)
    half = ball(1.05, 0.85, 0.9, 0, 2, lambda co: Vector((co.x, co.y, min(co.z, 0.05))))
    return [joined(half, ball(0.56, 0.5, 0.16), 0.05, white, yolk)], None, 1.0


def apple(light, dark):
    """An apple with a stalk in the hollow at its top."""

    def bend(co):
        far = math.hypot(co.x, co.y)
        hollow = 0.2 * math.exp(-((far / 0.13) ** 2))
        narrow = 1 - 0.22 * max(0, -co.z)
        return Vector((co.x * narrow, co.y * narrow, co.z - math.copysign(hollow * (1 if co.z > 0 else 0.5), co.z)))

    skin = matter(light, dark, rough=0.4, bump=0.04, grain=2.6, wet=0.3, soft=0.15, stretch=(4, 4, 0.6))
    body = solid(lambda: bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=5, radius=0.5), 0.03, 1.5, bend)
    stalk = tube(0.34, 0.03, 0.022, 0.5)
    return [joined(body, stalk, 0.42, skin, matter("#6b4526", "#4a2d16", rough=0.7))], None, 1.45


# Ingredients: shapes, material and size.


def larder():
    red = dict(rough=0.18, bump=0.05, wet=1.0, soft=0.1)
    green = dict(rough=0.3, bump=0.1, soft=0.3)
    return {
        "chili": lambda: ([tube(0.9, 0.13, 0.03, c) for c in (0.6, 1.3)], matter("#d3130c", "#a30806", **red), 0.62),
        "chili ring": lambda: ([ring(0.13, 1.3)], matter("#e0210f", "#b00d06", **red), 0.26),
        "green chili": lambda: ([tube(0.9, 0.15, 0.03, c) for c in (0.5, 1.1)], matter("#3f9a20", "#25700f", **green), 0.6),
        "scallion": lambda: ([ring(0.1, 1.5), ring(0.14, 2.2)], matter("#8fd14a", "#4f9e22", **green), 0.17),
        "herb": lambda: ([leaf(0.42), leaf(0.55, 0.2)], matter("#4fa32a", "#2c7a16", **green), 0.42),
        "greens": lambda: ([leaf(0.5, 0.2), leaf(0.6, 0.1)], matter("#57a62b", "#2f7d18", **green), 1.0),
        "lettuce": lambda: ([leaf(0.8, 0.24), leaf(0.7, 0.3)], matter("#a6d65a", "#6fb32f", **green), 1.25),
        "stalk": lambda: ([block(0.9, 0.16, 0.12, 0.05)], matter("#b9dd7a", "#7fbd3f", **green), 0.8),
        "pork": lambda: (
            [block(0.8, 0.75, 0.62, 0.14, 0.12) for _ in range(3)],
            matter("#9c3d14", "#5c1a06", rough=0.2, bump=0.35, grain=5, wet=1.0, soft=0.2, stretch=(0.4, 0.4, 3)),
            0.74,
        ),
        "belly": lambda: (
            [block(0.95, 0.95, 0.8, 0.1, 0.05) for _ in range(2)],
            matter("#e0954f", "#8f2f10", rough=0.1, bump=0.15, grain=1.5, wet=1.0, soft=0.3, stretch=(0.3, 0.3, 4)),
            0.95,
        ),
        "beef": lambda: (
            [ball(1, 0.72, 0.5, 0.3, 3) for _ in range(3)],
            matter("#8a4526", "#4d1f0f", rough=0.28, bump=0.6, grain=7, wet=0.8),
            0.7,
        ),
        "chicken": lambda: (
            [ball(1, 0.85, 0.72, 0.32, 3) for _ in range(3)],
            matter("#d9822b", "#a6501a", rough=0.25, bump=0.4, grain=6, wet=0.9),
            0.5,
        ),
        "fried": lambda: (
            [ball(1, 0.8, 0.7, 0.24, 3.2) for _ in range(4)],
            matter("#e5a23c", "#b8671a", rough=0.5, bump=1.0, grain=12, wet=0.15),
            0.75,
        ),
        "tofu": lambda: ([block(0.8, 0.8, 0.8, 0.07, 0.02)], matter("#fbe3bd", "#f3b27a", rough=0.2, bump=0.08, soft=0.5, wet=0.9), 0.46),
        "egg": lambda: ([ball(1, 0.9, 0.5, 0.35, 3) for _ in range(3)], matter("#ffd45a", "#f7b32b", rough=0.4, bump=0.5), 0.62),
        "tomato": lambda: (
            [ball(1, 0.7, 0.55, 0.1) for _ in range(2)],
            matter("#e8391c", "#c4200f", rough=0.15, bump=0.1, wet=1.0, soft=0.3),
            0.62,
        ),
        "potato": lambda: ([block(0.9, 0.75, 0.6, 0.16, 0.1)], matter("#f2c14e", "#dd9a2c", rough=0.35, bump=0.2), 0.62),
        "mushroom": lambda: ([ball(1, 1, 0.45, 0.08)], matter("#8a5a36", "#4f2f18", rough=0.4, bump=0.3, grain=9), 0.6),
        "peanut": lambda: ([ball(1, 0.66, 0.62, 0.05)], matter("#e3b06a", "#c2853c", rough=0.4, bump=0.1), 0.26),
        "sesame": lambda: ([ball(1, 0.6, 0.35)], matter("#fff3d6", "#f0dcae", rough=0.5, bump=0.0), 0.07),
        "prawn": lambda: (
            [tube(1.25, 0.26, 0.08, c, 6) for c in (3.4, 3.9)],
            matter("#f58a54", "#e5502a", rough=0.2, bump=0.12, grain=3, wet=0.9, soft=0.4),
            0.85,
        ),
        "squid": lambda: ([ring(0.1, 2.0)], matter("#fbeedd", "#f0cfae", rough=0.25, soft=0.5), 0.62),
        "clam": lambda: ([ball(1, 0.8, 0.35, 0.05)], matter("#cdb79a", "#7a5a3e", rough=0.35, bump=0.5, stretch=(8, 1, 1)), 0.6),
        "fish": lambda: (
            [ball(1.2, 0.75, 0.3, 0.12, 2) for _ in range(3)],
            matter("#fdf6ea", "#efdcc2", rough=0.25, bump=0.3, grain=5, soft=0.5, stretch=(5, 1, 1)),
            0.85,
        ),
        "salmon": lambda: (
            [block(1.1, 0.5, 0.14, 0.05, 0.04, lambda co: Vector((co.x, co.y, co.z - co.x * co.x * 0.3)))],
            matter("#ff7a3c", "#ffa878", rough=0.2, bump=0.05, grain=2.4, soft=0.4, wet=0.8, stretch=(6, 0.6, 1)),
            1.0,
        ),
        "tuna": lambda: (
            [block(1.1, 0.5, 0.14, 0.05, 0.04, lambda co: Vector((co.x, co.y, co.z - co.x * co.x * 0.3)))],
            matter("#c42234", "#98101f", rough=0.2, bump=0.05, grain=2, soft=0.4, wet=0.8, stretch=(6, 0.6, 1)),
            1.0,
        ),
        "rice ball": lambda: ([ball(1.1, 0.52, 0.48, 0.05, 9)], matter("#fffdf6", "#f3ecdc", rough=0.45, bump=1.0, grain=11, soft=0.4), 1.0),
        "dumpling": lambda: ([dumpling(), dumpling(8)], matter("#fdf3df", "#f5e0bd", rough=0.28, bump=0.05, soft=0.6), 1.15),
        "pot sticker": lambda: ([dumpling()], matter("#f3cd84", "#c9822f", rough=0.35, bump=0.2, grain=2.2, soft=0.3), 1.15),
        "bun": lambda: ([bun(), bun(14)], matter("#fffaf0", "#f7ecd8", rough=0.4, bump=0.05, soft=0.6), 1.3),
        "roll": lambda: (
            [block(1.5, 0.42, 0.42, 0.16, 0.05)],
            matter("#e8ac4d", "#b8691c", rough=0.4, bump=0.6, grain=9, wet=0.2),
            1.0,
        ),
        "duck": lambda: (
            [ball(1.15, 0.62, 0.26, 0.1, 2, lambda co: Vector((co.x, co.y, co.z - co.x * co.x * 0.25))) for _ in range(3)],
            matter("#b4501a", "#6f230a", rough=0.12, bump=0.12, grain=3, wet=1.0, soft=0.2),
            0.95,
        ),
        "rib": lambda: (
            [block(1.1, 0.42, 0.36, 0.14, 0.14) for _ in range(3)],
            matter("#8f2f10", "#4c1206", rough=0.16, bump=0.35, grain=5, wet=1.0),
            0.95,
        ),
        "carrot": lambda: ([block(0.9, 0.2, 0.16, 0.05)], matter("#f5821f", "#d96510", **green), 0.6),
        "corn": lambda: ([ball(0.9, 0.8, 0.8)], matter("#ffd23c", "#f4b01c", rough=0.25, soft=0.4), 0.2),
        "pea": lambda: ([ball(1, 1, 1)], matter("#7fc241", "#56982a", **green), 0.2),
        "cucumber": lambda: (
            [solid(lambda: bpy.ops.mesh.primitive_cylinder_add(vertices=40, radius=0.5, depth=0.16), 0.02)],
            matter("#d6edaa", "#a9d46a", **green),
            0.62,
        ),
        "lotus": lambda: ([ring(0.09, 1.2)], matter("#fbf1dc", "#ecd9b4", rough=0.3), 0.7),
        "strawberry": lambda: (
            [ball(0.8, 0.8, 1, 0.02, 2, lambda co: Vector((co.x * (1 + co.z), co.y * (1 + co.z), co.z)))],
            matter("#e8172b", "#c20a1c", rough=0.2, bump=0.6, grain=9, soft=0.3, wet=0.9),
            0.5,
        ),
        "blueberry": lambda: ([ball(1, 1, 0.9)], matter("#3b4a8f", "#232c63", rough=0.4, bump=0.1), 0.28),
        "mango": lambda: ([block(0.7, 0.7, 0.7, 0.1)], matter("#ffb81f", "#f79a0e", rough=0.25, soft=0.5), 0.42),
        "pearl": lambda: ([ball()], matter("#2c1408", "#170903", rough=0.1, wet=1.0), 0.3),
        "cream": lambda: ([ball(1, 1, 0.8, 0.2, 2)], matter("#fffaf0", "#fdf0dc", rough=0.35, soft=0.6, bump=0.03), 0.8),
        "meat": lambda: (
            [ball(1, 0.8, 0.7, 0.35, 4) for _ in range(3)],
            matter("#a5512b", "#6b2a12", rough=0.3, bump=0.6, grain=8, wet=0.7),
            0.62,
        ),
        "tea": lambda: ([leaf(0.3), leaf(0.25, 0.2)], matter("#5f8f2c", "#3f6a18", rough=0.4), 0.34),
        "garlic": lambda: ([ball(1, 0.8, 0.6, 0.2, 3)], matter("#fff0c4", "#efcf83", rough=0.3, soft=0.4), 0.13),
        "chili flake": lambda: ([ball(1, 0.8, 0.2, 0.2)], matter("#c2200c", "#8f1206", rough=0.4), 0.07),
        "pepper": lambda: ([ball(1, 0.9, 0.8)], matter("#2a211b", rough=0.6), 0.05),
        "cheese crumb": lambda: ([ball(1, 0.7, 0.5, 0.3)], matter("#fff4cf", "#f7e3a6", rough=0.5), 0.1),
        "sago": lambda: ([ball()], matter("#fffdf5", "#f7efdc", rough=0.1, soft=0.6, wet=1.0), 0.11),
        "bean": lambda: ([ball(1, 0.7, 0.5)], matter("#4a2511", "#2a1206", rough=0.3, bump=0.1, wet=0.6), 0.3),
        "foam": lambda: ([ball(1, 0.24, 0.03)], matter("#fff3df", "#fbe6c6", rough=0.3, bump=0.0, wet=0.3), 1.0),
        "carrot bit": lambda: ([block(0.8, 0.8, 0.8, 0.1)], matter("#f5821f", "#dd6510", **green), 0.15),
        "egg bit": lambda: ([ball(1, 0.8, 0.6, 0.3, 3)], matter("#ffd95e", "#f9bd33", rough=0.4), 0.26),
        "onion": lambda: ([ball(1, 1, 0.3, 0.1)], matter("#e9c6e0", "#b9679f", rough=0.25, soft=0.3), 0.6),
        "wing": lambda: (
            [tube(1.5, 0.34, 0.16, c, 2) for c in (1.3, 2.0)],
            matter("#b8571a", "#6f2808", rough=0.15, bump=0.35, grain=4, wet=1.0),
            0.95,
        ),
        "tempura": lambda: (
            [ball(2.6, 0.55, 0.5, 0.22, 5)],
            matter("#f4c766", "#dd9a36", rough=0.55, bump=1.0, grain=9, wet=0.1),
            0.95,
        ),
        "steak": lambda: (
            [ball(2.6, 1.9, 0.5, 0.2, 1.2)],
            matter("#7a3516", "#3b1607", rough=0.25, bump=0.6, grain=2.6, wet=0.9, stretch=(0.4, 4, 1)),
            1.0,
        ),
        "char siu": lambda: (
            [block(1.15, 0.2, 0.62, 0.07, 0.06)],
            matter("#e0573a", "#a3220f", rough=0.2, bump=0.2, grain=3, wet=0.9, soft=0.2),
            0.95,
        ),
        "sweet lotus": lambda: ([ring(0.22, 0.9)], matter("#a8481c", "#7c2c0c", rough=0.15, wet=1.0, soft=0.3), 0.95),
        "salami": lambda: (
            [solid(lambda: bpy.ops.mesh.primitive_cylinder_add(vertices=40, radius=0.5, depth=0.1), 0.03)],
            matter("#c9311c", "#9a1a0c", rough=0.3, bump=0.4, grain=7, wet=0.7),
            0.85,
        ),
        "seaweed sheet": lambda: ([block(0.9, 0.05, 1.2, 0.02, 0.03)], matter("#20402a", "#0f2415", rough=0.4), 1.0),
        "egg half": lambda: egg_half(),
        "apple": lambda: apple("#c4161f", "#de8a3c"),
        "green apple": lambda: apple("#8fbb33", "#c3d860"),
        "whole fish": lambda: ([whole_fish()], matter("#e9dcc4", "#b9a888", rough=0.2, bump=0.4, grain=5, wet=0.9), 1.0),
        "braised fish": lambda: ([whole_fish()], matter("#a5531f", "#64270b", rough=0.12, bump=0.4, grain=4, wet=1.0), 1.0),
        "har gow": lambda: ([dumpling(7)], matter("#fde9dc", "#f9bfa0", rough=0.12, bump=0.05, grain=1.7, soft=0.6, wet=1.0), 1.0),
        "wonton": lambda: ([dumpling(7)], matter("#fdeccb", "#f3cf9a", rough=0.15, bump=0.05, grain=2, soft=0.6, wet=1.0), 0.8),
        "mince": lambda: (
            [ball(1, 0.8, 0.8, 0.3, 3) for _ in range(2)],
            matter("#8a3a1c", "#5a1d0b", rough=0.25, bump=0.4, grain=8, wet=0.9),
            0.15,
        ),
        "fries": lambda: ([block(1.5, 0.17, 0.17, 0.04, 0.03)], matter("#ffcf5a", "#f0a92a", rough=0.45, bump=0.3, soft=0.3), 0.9),
        "olive": lambda: ([ball(1.1, 0.9, 0.9)], matter("#2e2a2c", "#171416", rough=0.2), 0.3),
        "cheese": lambda: ([ball(1, 0.8, 0.2, 0.3, 3)], matter("#ffd166", "#ffe9a6", rough=0.3, soft=0.5), 0.7),
        "seaweed": lambda: ([block(0.9, 0.12, 0.04, 0.01, 0.05)], matter("#1f3a24", "#0e2113", rough=0.3), 0.6),
    }


# Vessels


def turned(outline, material, steps=72):
    """Creates a vessel by rotating an outline (radius, height). Falling pieces collide with it."""
    corners, faces = [], []
    for radius, height in outline:
        for step in range(steps):
            angle = step / steps * math.tau
            corners.append((radius * math.cos(angle), radius * math.sin(angle), height))
    for row in range(len(outline) - 1):
        for step in range(steps):
            a, b = row * steps + step, row * steps + (step + 1) % steps
            faces.append((a, b, b + steps, a + steps))
    mesh = bpy.data.meshes.new("turned")
    mesh.from_pydata(corners, [], faces)
    for face in mesh.polygons:
        face.use_smooth = True
    mesh.materials.append(material)
    thing = place(mesh)
    round_off = thing.modifiers.new("round", "SUBSURF")
    round_off.levels = round_off.render_levels = 2
    return thing


def place(mesh, at=(0, 0, 0), turn=(0, 0, 0), size=1.0):
    thing = bpy.data.objects.new("thing", mesh)
    bpy.context.collection.objects.link(thing)
    thing.location, thing.rotation_euler = at, turn
    thing.scale = (size, size, size) if isinstance(size, float) else size
    return thing


BOWL = [(0, 0.06), (0.9, 0.07), (1.7, 0.45), (2.2, 1.15), (2.32, 1.5), (2.42, 1.5), (2.34, 1.1), (1.8, 0.3), (1.0, 0.0), (1.0, -0.1), (0, -0.1)]
PLATE = [(0, 0.1), (1.7, 0.1), (2.0, 0.18), (2.75, 0.5), (2.82, 0.46), (2.1, 0.08), (1.5, 0.0), (0, 0.0)]
POT = [(0, 0.1), (1.9, 0.1), (2.1, 0.3), (2.3, 1.2), (2.36, 1.35), (2.5, 1.35), (2.45, 1.2), (2.25, 0.1), (1.9, -0.05), (0, -0.05)]
STEAMER = [(0, 0.35), (2.3, 0.35), (2.32, 0.4), (2.32, 1.1), (2.55, 1.1), (2.55, 0.0), (0, 0.0)]
PIZZA = [(0, 0.2), (2.3, 0.2), (2.5, 0.34), (2.75, 0.36), (2.85, 0.15), (2.7, -0.05), (0, -0.05)]
CUP = [(0, 0.2), (0.9, 0.2), (1.25, 0.7), (1.4, 1.7), (1.48, 1.7), (1.36, 0.6), (0.95, 0.0), (0, 0.0)]
COASTER = [(0, 0.08), (1.25, 0.08), (1.32, 0.02), (1.25, -0.05), (0, -0.05)]


def vessel(kind):
    white = matter("#fbf7f0", "#f4eee3", rough=0.12, bump=0.0, wet=1.0, soft=0.0)
    blue = matter("#3d5f83", "#2a4664", rough=0.18, bump=0.06, grain=2, wet=1.0, soft=0.0)
    sand = matter("#d9c3a0", "#b99d74", rough=0.4, bump=0.15, grain=9, wet=0.4, soft=0.0)
    black = matter("#2a2725", "#171514", rough=0.35, bump=0.25, grain=14, wet=0.3, soft=0.0)
    bamboo = matter("#dfb878", "#b98542", rough=0.55, bump=0.35, grain=3, wet=0.0, soft=0.0, stretch=(0.5, 0.5, 12))
    crust = matter("#e3a350", "#b66d24", rough=0.6, bump=0.6, grain=4, wet=0.0, soft=0.1)
    shapes = {
        "pizza": (PIZZA, crust), "plate bowl": (BOWL, white),
        "bowl": (BOWL, white), "blue bowl": (BOWL, blue), "sand bowl": (BOWL, sand), "black bowl": (BOWL, black),
        "plate": (PLATE, white), "blue plate": (PLATE, blue), "sand plate": (PLATE, sand), "black plate": (PLATE, black),
        "basket": (BOWL, bamboo), "pot": (POT, black), "steamer": (STEAMER, bamboo), "cup": (CUP, white), "glass": (COASTER, bamboo),
    }
    outline, material = shapes[kind]
    return turned(outline, material), outline


def inner_radius(outline, level):
    """Returns the inner radius of a vessel at a height."""
    for (near, low), (far, high) in zip(outline, outline[1:]):
        if low <= level <= high and high > low:
            return near + (far - near) * (level - low) / (high - low) + 0.015
    return outline[1][0]


def liquid(colour, dark, height, radius, oil=None):
    """Adds a soup, a sauce or a drink, with drops of oil."""
    bpy.ops.mesh.primitive_circle_add(vertices=96, radius=radius, fill_type="NGON", location=(0, 0, height))
    surface = bpy.context.object
    surface.data.materials.append(matter(colour, dark, rough=0.16, bump=0.12, grain=1.6, soft=0.1, wet=0.5))
    if oil:
        drop = ball(1, 1, 0.12)
        drop.materials.clear()
        drop.materials.append(matter(oil, rough=0.04, bump=0, wet=1.0, soft=0.3))
        for _ in range(46):
            angle, far = rnd.random() * math.tau, radius * math.sqrt(rnd.random()) * 0.95
            place(drop, (far * math.cos(angle), far * math.sin(angle), height), (0, 0, 0), rnd.uniform(0.06, 0.26))
    return surface


def noodles(colour, dark, count, radius, height, thick=0.045):
    """Adds noodles in loose loops."""
    material = matter(colour, dark, rough=0.22, bump=0.03, wet=0.9, soft=0.4)
    for _ in range(count):
        line = bpy.data.curves.new("noodle", "CURVE")
        line.dimensions, line.bevel_depth, line.bevel_resolution, line.resolution_u = "3D", thick, 3, 8
        spline = line.splines.new("BEZIER")
        points = 9
        spline.bezier_points.add(points - 1)
        start, way = rnd.random() * math.tau, rnd.choice((-1, 1))
        far, up = radius * rnd.uniform(0.15, 0.85), height + rnd.uniform(-0.12, 0.3)
        for index, point in enumerate(spline.bezier_points):
            angle = start + way * index * rnd.uniform(0.5, 0.8)
            at = far + radius * rnd.uniform(-0.16, 0.16)
            mound = 0.4 * (1 - (at / radius) ** 2)
            point.co = (at * math.cos(angle), at * math.sin(angle), up + mound + rnd.uniform(-0.08, 0.08))
            point.handle_left_type = point.handle_right_type = "AUTO"
        line.materials.append(material)
        thing = bpy.data.objects.new("noodle", line)
        bpy.context.collection.objects.link(thing)


def rice(radius, height, mound=0.7, grains=0.2, colours=("#fffdf6", "#f1eadb"), soft=0.5):
    """A mound of grains."""
    grain = ball(1, 0.4, 0.4)
    grain.materials.append(matter(*colours, rough=0.35, bump=0.02, soft=soft))
    bpy.ops.mesh.primitive_uv_sphere_add(radius=1, location=(0, 0, height))
    core = bpy.context.object
    core.scale = (radius * 0.97, radius * 0.97, mound * 0.93)
    core.data.materials.append(grain.materials[0])
    for _ in range(3800):
        angle, part = rnd.random() * math.tau, math.sqrt(rnd.random())
        up = mound * math.sqrt(max(0, 1 - part * part))
        turn = (rnd.uniform(-0.6, 0.6), rnd.uniform(-0.6, 0.6), rnd.random() * math.tau)
        at = (radius * part * math.cos(angle), radius * part * math.sin(angle), height + up)
        place(grain, at, turn, rnd.uniform(grains, grains * 1.25))


class Kitchen:
    """Creates an ingredient on first use."""

    def __init__(self):
        self.recipes, self.made = larder(), {}

    def __getitem__(self, kind):
        if kind not in self.made:
            shapes, material, size = self.recipes[kind]()
            for shape in shapes:
                if material:
                    shape.materials.append(material)
            self.made[kind] = (shapes, material, size)
        return self.made[kind]


def hull(shape):
    """Returns the outermost vertices of a shape, which are enough for collisions."""
    ways = [Vector((rnd.gauss(0, 1), rnd.gauss(0, 1), rnd.gauss(0, 1))) for _ in range(36)]
    corners = {max(shape.vertices, key=lambda corner: corner.co.dot(way)).index for way in ways}
    mesh = bpy.data.meshes.new("hull")
    mesh.from_pydata([shape.vertices[index].co for index in corners], [], [])
    return mesh


def drop(pieces, from_height, spread, larders):
    """Drops pieces into the vessel until they lie still. Small ones fall last, so that they stay on top."""
    scene = bpy.context.scene
    if not scene.rigidbody_world:
        bpy.ops.rigidbody.world_add()
    scene.rigidbody_world.substeps_per_frame = 8
    scene.rigidbody_world.solver_iterations = 10
    fallen, hulls = [], {}
    height = from_height
    for kind, count in pieces:
        shapes, _, size = larders[kind]
        for _ in range(count):
            angle, far = rnd.random() * math.tau, spread * math.sqrt(rnd.random())
            turn = Euler([rnd.random() * math.tau for _ in range(3)])
            shape = rnd.choice(shapes)
            hulls[shape] = hulls.get(shape) or hull(shape)
            thing = place(
                hulls[shape],
                (far * math.cos(angle), far * math.sin(angle), height),
                turn,
                size * rnd.uniform(0.85, 1.15),
            )
            height += size * 0.9 / max(1, (spread / size) ** 2 * 0.8)
            fallen.append((thing, shape))
    held = [thing for thing in bpy.data.objects if thing.get("holds")]
    for things, kind in ((held, "PASSIVE"), ([thing for thing, _ in fallen], "ACTIVE")):
        for thing in things:
            bpy.context.view_layer.objects.active = thing
            bpy.ops.rigidbody.object_add()
            body = thing.rigid_body
            body.type = kind
            body.collision_shape = "MESH" if kind == "PASSIVE" else "CONVEX_HULL"
            body.friction, body.restitution = 0.7, 0.0
            body.use_margin, body.collision_margin = True, 0.005
            body.linear_damping, body.angular_damping = 0.3, 0.6
    last = 70
    scene.rigidbody_world.point_cache.frame_end = last
    for frame in range(1, last + 1):
        scene.frame_set(frame)
    for thing, shape in fallen:
        thing.data = shape
        lies = thing.matrix_world.copy()
        if math.hypot(*lies.translation.xy) > 2.35 or lies.translation.z < 0:
            bpy.data.objects.remove(thing)
        else:
            thing.matrix_world = lies
    bpy.ops.rigidbody.world_remove()


def sprinkle(pieces, radius, larders):
    """Places pieces on top of the dish."""
    scene = bpy.context.scene
    bpy.context.view_layer.update()
    found = []
    for kind, count in pieces:
        shapes, _, size = larders[kind]
        for _ in range(count):
            angle, far = rnd.random() * math.tau, radius * math.sqrt(rnd.random())
            x, y = far * math.cos(angle), far * math.sin(angle)
            hit, at, normal, *_ = scene.ray_cast(
                bpy.context.evaluated_depsgraph_get(), Vector((x, y, 9)), Vector((0, 0, -1))
            )
            if hit:
                lean = (normal + Vector((rnd.uniform(-0.3, 0.3), rnd.uniform(-0.3, 0.3), 0.6))).normalized()
                found.append((rnd.choice(shapes), at + lean * size * 0.12, lean, size * rnd.uniform(0.8, 1.15)))
    for shape, at, lean, size in found:
        thing = place(shape, at, (0, 0, 0), size)
        turn = lean.to_track_quat("Z", "Y") @ Euler((0, 0, rnd.random() * 6)).to_quaternion()
        thing.rotation_euler = turn.to_euler()


# The table, the light, the camera

TABLES = {
    "oak": ("#b98a5a", "#8a5f38", 0.45, (0.35, 5, 1)),
    "walnut": ("#6b452c", "#42281a", 0.42, (0.35, 5, 1)),
    "slate": ("#3c4246", "#282c30", 0.6, (1, 1, 1)),
    "linen": ("#e9e0d0", "#d8ccb6", 0.9, (1, 1, 1)),
    "marble": ("#f4f1ec", "#d8d3cc", 0.18, (0.6, 1.4, 1)),
    "jade": ("#5d8a7c", "#44705f", 0.35, (1, 1, 1)),
    "brick": ("#a84a32", "#84341f", 0.7, (1, 1, 1)),
}


def studio(table, angle, distance, centre, near=False):
    light, dark, rough, stretch = TABLES[table]
    bpy.ops.mesh.primitive_plane_add(size=60, location=(0, 0, -0.1))
    ground = bpy.context.object
    ground["holds"] = True
    surface = matter(light, dark, rough=rough, bump=0.12, grain=0.9, wet=0.1, soft=0.0, stretch=stretch)
    ground.data.materials.append(surface)

    scene = bpy.context.scene
    world = bpy.data.worlds.new("room")
    scene.world = world
    world.use_nodes = True
    world.node_tree.nodes["Background"].inputs[0].default_value = rgb("#ffe9cf")
    world.node_tree.nodes["Background"].inputs[1].default_value = 0.42

    def lamp(at, power, size, colour):
        made = bpy.data.lights.new("lamp", "AREA")
        made.energy, made.size, made.color = power, size, rgb(colour)[:3]
        thing = bpy.data.objects.new("lamp", made)
        bpy.context.collection.objects.link(thing)
        thing.location = at
        thing.rotation_euler = (Vector((0, 0, 0.6)) - Vector(at)).to_track_quat("-Z", "Y").to_euler()

    lamp((-5, 7, 7), 1150, 5, "#fff3e0")
    lamp((7, -2, 6), 210, 6, "#ffdcb0")

    eye = bpy.data.cameras.new("eye")
    eye.lens = 75
    camera = bpy.data.objects.new("eye", eye)
    bpy.context.collection.objects.link(camera)
    up = math.radians(angle)
    aim = Vector((0, 0, centre))
    camera.location = aim + Vector((0.12 * distance, -math.cos(up) * distance, math.sin(up) * distance))
    camera.rotation_euler = (aim - camera.location).to_track_quat("-Z", "Y").to_euler()
    eye.dof.use_dof = True
    eye.dof.focus_distance = distance - 0.7
    eye.dof.aperture_fstop = 0.42
    scene.camera = camera


def chopsticks():
    material = matter("#7a2f1c", "#4d1a0f", rough=0.25, bump=0.05, grain=2, wet=0.8, soft=0.0)
    for turn, x in ((0.1, 3.35), (0.16, 3.62)):
        bpy.ops.mesh.primitive_cone_add(vertices=20, radius1=0.075, radius2=0.04, depth=6.4, location=(x, -0.3, 0.02))
        stick = bpy.context.object
        stick.rotation_euler = (math.pi / 2, 0, turn)
        stick.data.materials.append(material)


def scattered(kinds, larders, nearest=3.3, left=True):
    """Places a few ingredients on the table, on the left or in front."""
    for kind, count in kinds:
        shapes, _, size = larders[kind]
        for _ in range(count):
            shape = rnd.choice(shapes)
            angle = rnd.uniform(2.0, 4.3) if left else rnd.uniform(4.1, 5.4)
            far = rnd.uniform(nearest, nearest + 1.6)
            place(shape, (far * math.cos(angle), far * math.sin(angle), size * 0.1), (0, 0, rnd.random() * 6), size)


# Pieces with fixed positions


def around(count, radius, turned=0.0, first=0.0):
    return [
        (radius * math.cos(first + i * math.tau / count), radius * math.sin(first + i * math.tau / count), first + i * math.tau / count + turned)
        for i in range(count)
    ]


def rows(columns, lines, wide, deep, turned=0.0):
    return [
        ((i - (columns - 1) / 2) * wide, (j - (lines - 1) / 2) * deep, turned)
        for j in range(lines)
        for i in range(columns)
    ]


def lay(kind, spots, kitchen):
    shapes, _, size = kitchen[kind]
    scene = bpy.context.scene
    bpy.context.view_layer.update()
    graph = bpy.context.evaluated_depsgraph_get()
    found = [(spot, scene.ray_cast(graph, Vector((spot[0], spot[1], 9)), Vector((0, 0, -1)))) for spot in spots]
    for (x, y, turn), (hit, at, *_) in found:
        shape = rnd.choice(shapes)
        low = min(corner.co.z for corner in shape.vertices) * size
        lean = (rnd.uniform(-0.06, 0.06), rnd.uniform(-0.06, 0.06), turn + rnd.uniform(-0.08, 0.08))
        place(shape, (x, y, at.z - low * 0.92 if hit else 0.2), lean, size * rnd.uniform(0.95, 1.05))


def skewers(kinds, count, kitchen):
    """Skewers side by side, all with the same ingredients."""
    wood = matter("#d9b276", "#b98a4c", rough=0.6, wet=0.0, soft=0.0)
    for line in range(count):
        y = (line - (count - 1) / 2) * 0.72
        bpy.ops.mesh.primitive_cylinder_add(radius=0.045, depth=5.4, location=(0.3, y, 0.52), rotation=(0, math.pi / 2, 0))
        bpy.context.object.data.materials.append(wood)
        for place_in_line in range(6):
            shapes, _, size = kitchen[kinds[place_in_line % len(kinds)]]
            turn = [rnd.uniform(-0.5, 0.5), rnd.random() * 6, rnd.uniform(-0.3, 0.3)]
            place(rnd.choice(shapes), (-1.7 + place_in_line * 0.6, y, 0.52), turn, size * 1.05)


def stack(layers):
    """Stacked round layers: (radius, height, light colour, dark colour, unevenness)."""
    height = 0.12
    for radius, thick, light, dark, rough in layers:
        layer = ball(radius * 2, radius * 2, thick * 1.5, rough, 2.5, lambda co: Vector((co.x, co.y, max(-thick / 2, min(thick / 2, co.z)))))
        layer.materials.append(matter(light, dark, rough=0.4, bump=0.3, grain=5, wet=0.3, soft=0.3))
        place(layer, (0, 0, height + thick / 2))
        height += thick * 0.94


def drink(light, dark, pearls, kitchen):
    """A tall, full glass."""
    outside = [(0, 0.1), (0.8, 0.1), (0.85, 0.2), (1.05, 2.8), (1.07, 2.95), (1.0, 2.9), (0.95, 2.7), (0, 2.7)]
    turned(outside, matter(light, dark, rough=0.3, bump=0.0, grain=0.7, soft=0.3, wet=1.0))
    shapes, _, size = kitchen["pearl"]
    for _ in range(pearls):
        angle, up = rnd.random() * math.tau, 0.3 + 0.8 * rnd.random() ** 1.6
        far = 0.74 + up * 0.075
        place(shapes[0], (far * math.cos(angle), far * math.sin(angle), up), (0, 0, 0), size)
    bpy.ops.mesh.primitive_cylinder_add(radius=0.13, depth=4.4, location=(0.25, 0.1, 2.4), rotation=(0.08, 0.16, 0))
    bpy.context.object.data.materials.append(matter("#e8452e", rough=0.3, bump=0, soft=0))


# The dishes: vessel, table and contents. `soup` has the colours of the liquid, its dark parts and its drops of oil.

RED_OIL = ("#b8260c", "#7c1204", "#f0701c")
BROTH = ("#d89a4a", "#a9662a", "#f3c46a")
SOY = ("#6b2a10", "#3f1406", None)
MILKY = ("#f3dfbd", "#e2c393", "#f7d58a")
GOLD = ("#e8a53a", "#c67a1c", "#ffd98a")

MENU = {
    # Sichuan
    "mapo": dict(vessel="black bowl", table="walnut", soup=RED_OIL, level=0.8, fill=[("tofu", 90)],
                 top=[("mince", 70), ("scallion", 60), ("chili ring", 6)], beside=[("chili", 3)]),
    "kungpao": dict(vessel="sand plate", table="oak", soup=SOY, level=0.2, fill=[("chicken", 75), ("peanut", 50), ("chili", 14)],
                    top=[("peanut", 16), ("chili", 8), ("scallion", 40)], beside=[("peanut", 6), ("chili", 2)]),
    "boiledfish": dict(vessel="sand bowl", table="slate", soup=RED_OIL, level=0.85, fill=[("fish", 60)],
                       top=[("chili ring", 26), ("herb", 10), ("sesame", 60), ("chili", 7)], beside=[("chili", 4)]),
    "chilichicken": dict(vessel="blue plate", table="walnut", fill=[("fried", 46), ("chili", 44)],
                         top=[("chili", 22), ("sesame", 90), ("scallion", 24)], beside=[("chili", 4)]),
    "hotpot": dict(vessel="pot", table="walnut", soup=RED_OIL, level=1.0, fill=[("beef", 12), ("tofu", 10), ("lotus", 8)],
                   top=[("chili", 26), ("scallion", 46), ("mushroom", 7), ("herb", 8)], top_radius=2.0, beside=[("mushroom", 2), ("chili", 3)]),
    "friedbeef": dict(vessel="black plate", table="brick", soup=SOY, level=0.2, fill=[("beef", 50), ("green chili", 26)],
                      top=[("green chili", 12), ("chili ring", 20), ("herb", 6)], beside=[("green chili", 3)]),
    "choppedfish": dict(vessel="blue plate", table="brick", soup=GOLD, level=0.25, laid=[("whole fish", [(0, 0, 0.35)])],
                        top=[("chili ring", 120), ("scallion", 50)], beside=[("chili", 3)]),
    # East
    "dongpo": dict(vessel="blue bowl", table="oak", soup=SOY, level=0.42, laid=[("belly", [*rows(2, 2, 0.92, 0.92, 0.2), (0, 0, 0.5)])],
                   top=[("scallion", 14), ("herb", 4)], beside=[("scallion", 5)]),
    "tealeafprawns": dict(vessel="plate", table="jade", soup=MILKY, level=0.2, fill=[("prawn", 42)],
                          top=[("tea", 30)], beside=[("tea", 6)]),
    "vinegarfish": dict(vessel="plate", table="marble", soup=("#7a2f12", "#4a1806", None), level=0.3,
                        laid=[("braised fish", [(0, 0, 0.3)])], top=[("scallion", 30), ("stalk", 8)], beside=[("herb", 3)]),
    "ribs": dict(vessel="sand plate", table="linen", soup=SOY, level=0.2, fill=[("rib", 26)],
                 top=[("sesame", 140), ("scallion", 14)], beside=[("sesame", 12)]),
    "lotusroot": dict(vessel="blue plate", table="linen", soup=("#c9702a", "#9a4714", None), level=0.2,
                      laid=[("sweet lotus", around(9, 1.35, 1.57)), ("sweet lotus", around(4, 0.55, 1.57))], top=[("sesame", 40)]),
    "baozi": dict(vessel="steamer", table="oak", laid=[("bun", [*around(6, 1.5), (0, 0, 0)])], beside=[("scallion", 5)]),
    "friedrice": dict(vessel="sand bowl", table="linen", rice=dict(radius=1.95, height=0.55, mound=1.0, colours=("#f4c860", "#e0a53c")),
                      top=[("pea", 36), ("carrot bit", 30), ("egg bit", 26), ("prawn", 7), ("scallion", 40)], top_radius=1.7, beside=[("pea", 5)]),
    # South
    "hargow": dict(vessel="steamer", table="jade", laid=[("har gow", around(7, 1.45, 0.3)), ("har gow", [(0, 0, 0.4)])],
                   top=[("carrot bit", 8)]),
    "charsiu": dict(vessel="black plate", table="marble", soup=SOY, level=0.2,
                    laid=[("char siu", [(x * 0.42 - 1.5, y, 1.35) for y in (0.55, -0.55) for x in range(8)])],
                    top=[("sesame", 60)], beside=[("greens", 1)]),
    "claypot": dict(vessel="pot", table="oak", rice=dict(radius=2.15, height=0.55, mound=0.5),
                    laid=[("char siu", [(x * 0.4 - 1.3, 0.55, 1.3) for x in range(6)]), ("egg half", [(0.9, -0.6, 0.3), (0.1, -0.95, 1.0)]),
                          ("greens", [(-1.0, -0.7, 0.6), (-0.6, -1.0, 1.1)])], top=[("scallion", 34)], top_radius=1.7),
    "wontons": dict(vessel="plate bowl", table="marble", soup=BROTH, level=0.75, fill=[("wonton", 34)],
                    top=[("scallion", 44), ("seaweed", 16), ("prawn", 3)]),
    # Noodles and dumplings
    "beefnoodles": dict(vessel="blue bowl", table="walnut", soup=("#8a3312", "#571a07", "#e8782a"), level=0.95,
                        noodles=("#f7dfa3", "#e6bf6d", 46, 1.9, 0.82), laid=[("beef", [(-0.9, 0.5, 0), (-0.3, 0.9, 1), (-1.1, -0.2, 2), (-0.4, 0.2, 4), (-0.6, -0.6, 3)]),
                        ("greens", [(1.0, 0.5, 0.5), (0.8, 0.0, 0.9)]), ("egg half", [(0.6, -0.9, 0.2)])], top=[("scallion", 50), ("chili ring", 8)], beside=[("chili", 2)]),
    "dandan": dict(vessel="sand bowl", table="brick", soup=RED_OIL, level=0.75, noodles=("#f8dc94", "#e2b052", 54, 1.75, 0.8),
                   top=[("mince", 90), ("peanut", 16), ("scallion", 60)], top_radius=1.2, beside=[("peanut", 6)]),
    "soupnoodles": dict(vessel="bowl", table="oak", soup=BROTH, level=0.95, noodles=("#fdebbf", "#efcf8a", 48, 1.9, 0.84),
                        laid=[("prawn", [(-0.7, 0.5, 0.3), (-0.2, 0.9, 1.3), (-1.0, -0.1, 5.3)]), ("greens", [(0.9, 0.5, 0.7), (0.9, -0.1, 0.2)]),
                              ("mushroom", [(0.2, -0.8, 0), (0.8, -0.8, 1)])], top=[("scallion", 44)]),
    "dumplings": dict(vessel="blue plate", table="linen", laid=[("dumpling", around(9, 1.55)), ("dumpling", around(3, 0.55, 1.57))],
                      top=[("sesame", 26), ("scallion", 18)], beside=[("scallion", 6)]),
    "potstickers": dict(vessel="black plate", table="oak", laid=[("pot sticker", rows(3, 4, 1.15, 0.66, 0.15))],
                        top=[("sesame", 80), ("scallion", 30)], beside=[("sesame", 10)]),
    "springrolls": dict(vessel="sand plate", table="jade", laid=[("roll", rows(2, 4, 1.7, 0.52, 0.1)), ("roll", rows(1, 3, 1.7, 0.55, 0.2))],
                        top=[("herb", 5)], beside=[("herb", 3)]),
    # North
    "duck": dict(vessel="plate", table="walnut", laid=[("duck", around(13, 1.7, 0.2)), ("duck", around(9, 1.05, 0.2)), ("duck", around(4, 0.4, 0.2))],
                 top=[("sesame", 30)], beside=[("cucumber", 3), ("scallion", 5)]),
    "skewers": dict(vessel="black plate", table="slate", skewers=(["meat", "meat", "meat", "onion"], 5), top=[("sesame", 130), ("chili flake", 90)],
                    top_radius=1.9, beside=[("chili", 3)]),
    "wings": dict(vessel="black plate", table="slate", soup=SOY, level=0.2, fill=[("wing", 17)], top=[("sesame", 130), ("chili flake", 40), ("herb", 6)],
                  beside=[("chili", 2), ("herb", 2)]),
    # The sea
    "prawns": dict(vessel="blue plate", table="slate", soup=GOLD, level=0.2, laid=[("prawn", around(12, 1.65, 1.57)), ("prawn", around(7, 0.85, 1.57))],
                   top=[("garlic", 90), ("scallion", 40), ("chili ring", 8)], beside=[("herb", 3)]),
    "clams": dict(vessel="sand bowl", table="slate", soup=SOY, level=0.45, fill=[("clam", 95)], top=[("chili ring", 26), ("scallion", 46), ("herb", 8)], beside=[("clam", 2)]),
    "squid": dict(vessel="black plate", table="marble", soup=SOY, level=0.2, fill=[("squid", 46)], top=[("green chili", 9), ("chili ring", 26), ("herb", 5)]),
    # Japan
    "sushi": dict(vessel="black plate", table="jade", laid=[("rice ball", rows(3, 4, 1.2, 0.72)), ("salmon", rows(3, 2, 1.2, 0.72, 0.0)[:3] and [(x, y, 0) for x, y, _ in rows(3, 4, 1.2, 0.72)[::2]]),
                  ("tuna", [(x, y, 0) for x, y, _ in rows(3, 4, 1.2, 0.72)[1::2]])], top=[("sesame", 12)], beside=[("cucumber", 2)]),
    "sashimi": dict(vessel="blue plate", table="walnut", laid=[("salmon", around(9, 1.5, 0.6)), ("tuna", around(7, 0.85, 0.6)), ("salmon", around(3, 0.3, 0.6))],
                    top=[("herb", 5)], top_radius=0.5, beside=[("cucumber", 2)]),
    "ramen": dict(vessel="black bowl", table="oak", soup=MILKY, level=0.95, noodles=("#fbe3a2", "#ecc468", 46, 1.9, 0.84),
                  laid=[("char siu", [(-0.9, 0.6, 0.6), (-0.6, 0.3, 0.6), (-0.3, 0.0, 0.6)]), ("egg half", [(0.8, -0.6, 0.3), (0.2, -1.0, 0.8)]), ("seaweed sheet", [(0.9, 0.9, 0.2)])],
                  top=[("scallion", 54), ("corn", 22)]),
    "tempura": dict(vessel="sand plate", table="jade", laid=[("tempura", rows(1, 5, 1, 0.62, 0.35)), ("tempura", rows(1, 3, 1, 0.6, 0.9))], top=[("herb", 5)], beside=[("lotus", 2)]),
    # The West
    "steak": dict(vessel="black plate", table="walnut", soup=SOY, level=0.2, laid=[("steak", [(-0.3, 0.35, 0.3)]), ("fries", [(1.2 + rnd.random() * 0.6, -1.0 + rnd.random() * 0.8, rnd.random() * 3) for _ in range(16)]),
                  ("tomato", [(-1.3, -1.2, 0), (-0.7, -1.5, 1)]), ("greens", [(0.0, -1.5, 1.0)])], top=[("herb", 4), ("pepper", 60)], top_radius=1.2, sticks=False),
    "pasta": dict(vessel="sand plate", table="linen", noodles=("#f9d77f", "#e5ae3f", 60, 1.5, 0.42), soup=("#b8321a", "#8a1c0c", "#f0802c"), level=0.3,
                  top=[("mince", 90), ("tomato", 6), ("herb", 8), ("cheese crumb", 60)], top_radius=1.1, beside=[("tomato", 2), ("herb", 2)], sticks=False),
    "pizza": dict(vessel="pizza", table="oak", soup=("#f7b93e", "#d4571c", "#ffe08a"), level=0.24,
                  laid=[("salami", around(8, 1.75)), ("salami", around(4, 0.8, 0, 0.4))], top=[("olive", 14), ("herb", 12), ("cheese", 14)], top_radius=2.1, beside=[("tomato", 2), ("herb", 2)], sticks=False),
    "burger": dict(vessel="plate", table="slate", angle=24, distance=13.5, centre=1.15,
                   stack=[(1.25, 0.42, "#e0a04a", "#b86f22", 0.04), (1.36, 0.1, "#8cc63f", "#5d9a22", 0.5), (1.3, 0.42, "#6b3216", "#3d1808", 0.25), (1.36, 0.09, "#ffc02e", "#f7a818", 0.12),
                          (1.2, 0.16, "#dd3420", "#b81f10", 0.05), (1.34, 0.1, "#9ad04e", "#66a52a", 0.5), (1.28, 0.95, "#e2a04a", "#bd7424", 0.03)],
                   top=[("sesame", 120)], top_radius=0.95, beside=[("fries", 7), ("tomato", 1)], sticks=False),
    "salad": dict(vessel="bowl", table="marble", fill=[("lettuce", 15), ("tomato", 6)], distance=13.6, top=[("tomato", 7), ("cucumber", 8), ("corn", 34), ("olive", 8), ("egg half", 2)], beside=[("tomato", 2)], sticks=False),
    # Sweet
    "cake": dict(vessel="plate", table="linen", angle=30, distance=13, centre=0.95,
                 stack=[(1.4, 0.55, "#f0c877", "#dca64e", 0.02), (1.45, 0.24, "#fffaf0", "#fbeed9", 0.05), (1.4, 0.55, "#f0c877", "#dca64e", 0.02), (1.47, 0.42, "#fffaf0", "#fbeed9", 0.05)],
                 laid=[("strawberry", [*around(7, 0.95), *around(3, 0.35)])], top=[("blueberry", 9), ("herb", 3)], top_radius=1.0, beside=[("strawberry", 2), ("blueberry", 3)], sticks=False),
    "latte": dict(vessel="cup", table="oak", angle=52, distance=9.5, centre=0.9, soup=("#a5652f", "#7c431a", None), level=1.5,
                  foam=True, beside=[("bean", 16)], sticks=False, nearest=2.0),
    "bubbletea": dict(vessel="glass", table="linen", angle=20, distance=12, centre=1.6, drink=("#e0b27e", "#c98d54", 90), beside=[("pearl", 7)], sticks=False, nearest=1.8),
    "mangopomelo": dict(vessel="plate bowl", table="marble", soup=("#ffc53a", "#f7a71c", "#fff0c2"), level=1.05, fill=[("mango", 46)], top=[("mango", 16), ("sago", 80), ("herb", 3)], beside=[("mango", 3)], sticks=False),
    "fruitbowl": dict(vessel="sand bowl", table="jade", fill=[("mango", 26), ("strawberry", 22)], top=[("blueberry", 26), ("strawberry", 8), ("herb", 4)], beside=[("blueberry", 4)], sticks=False),
    "tomatoeggs": dict(vessel="plate", table="oak", soup=("#d8431c", "#a8270c", "#ff9a3c"), level=0.25, fill=[("egg", 30), ("tomato", 24)], top=[("scallion", 60)], beside=[("tomato", 2)]),
    # For videos in portrait format
    "apples": dict(vessel="basket", table="oak", upright=True, fill=[("apple", 17)], top=[("greens", 2)], beside=[("apple", 1)], nearest=3.6, sticks=False),
    "greenapples": dict(vessel="blue bowl", table="linen", upright=True, fill=[("green apple", 15)], top=[("greens", 3)], beside=[("green apple", 1)], nearest=3.6, sticks=False),
    "greentea": dict(vessel="cup", table="jade", upright=True, angle=42, distance=11, centre=0.8, soup=("#cfae45", "#b08d2a", None), level=1.5,
                     top=[("tea", 7)], top_radius=0.8, beside=[("tea", 26)], sticks=False, nearest=1.9),
    "tealeaves": dict(vessel="sand bowl", table="oak", upright=True, fill=[("tea", 230)], beside=[("tea", 24)], sticks=False),
    "whiterice": dict(vessel="blue bowl", table="linen", upright=True, rice=dict(radius=1.8, height=0.75, mound=0.9, grains=0.3, colours=("#e9dfcb", "#c9bb9d"), soft=0.05)),
    "paddy": dict(vessel="basket", table="walnut", upright=True, rice=dict(radius=1.8, height=0.75, mound=0.9, grains=0.34, colours=("#d9a441", "#a8742a"), soft=0.05), sticks=False),
    "greens": dict(vessel="blue plate", table="linen", soup=MILKY, level=0.2, fill=[("greens", 44), ("stalk", 20)], top=[("garlic", 60), ("chili ring", 5)], beside=[("garlic", 8)]),
}


# Dishes and rooms that videos show in portrait format.
IN_VIDEOS = """
    prawns clams choppedfish chilichicken beefnoodles dandan dongpo claypot hargow dumplings skewers hotpot cake latte
    friedrice kungpao lantern evening
""".split()

# The rooms, with their colours. Tables stand in rows, with lamps above them.

ROOMS = {
    "lantern": dict(wall="#7c2318", floor="#4a2c1c", wood="#5c3018", light="#ffb765", lamp="#ff5a2a", shape="lantern"),
    "garden": dict(wall="#e8e6d4", floor="#b9a27c", wood="#c9a26a", light="#fff2d0", lamp="#fff0c8", shape="ball", plants=9, window=True),
    "window": dict(wall="#f2ece0", floor="#a5774c", wood="#8a5a34", light="#fff6e4", lamp="#ffe2a8", shape="cone", plants=3, window=True),
    "bar": dict(wall="#26343a", floor="#3a2d26", wood="#9a6a3e", light="#ffc98a", lamp="#ffca6a", shape="bulb", plants=2),
    "hall": dict(wall="#cdb28a", floor="#70422a", wood="#4e2a18", light="#ffe0ae", lamp="#ffedc2", shape="drum", plants=4),
    "evening": dict(wall="#1f3f3a", floor="#5d4029", wood="#a8743f", light="#ffbf7a", lamp="#ffd28a", shape="cone", plants=7),
}


def glowing(colour, power):
    made = bpy.data.materials.new("glow")
    made.use_nodes = True
    skin = made.node_tree.nodes["Principled BSDF"]
    skin.inputs["Emission"].default_value = rgb(colour)
    skin.inputs["Emission Strength"].default_value = power
    skin.inputs["Base Color"].default_value = rgb(colour)
    return made


def box(at, size, material, turn=0.0):
    bpy.ops.mesh.primitive_cube_add(size=1, location=at, rotation=(0, 0, turn))
    thing = bpy.context.object
    thing.scale = size
    bpy.ops.object.transform_apply(location=False, rotation=False)
    edge = thing.modifiers.new("edge", "BEVEL")
    edge.width, edge.segments = 0.03, 3
    thing.data.materials.append(material)
    return thing


def round_thing(at, radius, height, material, top=None):
    bpy.ops.mesh.primitive_cone_add(vertices=48, radius1=radius, radius2=radius if top is None else top, depth=height, location=at)
    thing = bpy.context.object
    for face in thing.data.polygons:
        face.use_smooth = len(face.vertices) == 4
    thing.data.materials.append(material)


def hang(shape, x, y, colour):
    dark = matter("#2a2320", rough=0.4, bump=0, soft=0)
    glow = glowing(colour, 5)
    round_thing((x, y, 4.6), 0.012, 2.6, dark)
    if shape == "lantern":
        lamp = place(ball(0.95, 0.95, 0.8), (x, y, 3.0))
        lamp.data.materials.append(glowing(colour, 2.6))
        for z in (2.62, 3.38):
            round_thing((x, y, z), 0.2, 0.08, matter("#d9a13c", rough=0.3, soft=0))
    elif shape == "cone":
        round_thing((x, y, 3.15), 0.42, 0.36, dark, 0.08)
        place(ball(0.24, 0.24, 0.24), (x, y, 3.0)).data.materials.append(glow)
    elif shape == "drum":
        round_thing((x, y, 3.1), 0.42, 0.42, glowing(colour, 2.2))
    else:
        place(ball(*((0.24,) * 3 if shape == "bulb" else (0.6,) * 3)), (x, y, 3.05)).data.materials.append(glow)


def furnish(name):
    room = ROOMS[name]
    bpy.ops.wm.read_factory_settings(use_empty=True)
    rnd.seed(name)
    wood = matter(room["wood"], rough=0.35, bump=0.1, grain=1.5, wet=0.4, soft=0, stretch=(0.5, 6, 1))
    seat = matter(room["wall"] if name in ("lantern", "evening") else "#6d7f6a", rough=0.8, bump=0.1, soft=0, wet=0)
    white = matter("#fbf8f2", rough=0.15, bump=0, wet=1, soft=0)
    leafy = matter("#4f8f3a", "#2c5e20", rough=0.4, soft=0.2)
    box((0, 4, -0.05), (26, 26, 0.1), matter(room["floor"], rough=0.4, bump=0.1, grain=1, wet=0.4, soft=0, stretch=(0.4, 5, 1)))
    wall = matter(room["wall"], rough=0.9, bump=0.15, grain=2, wet=0, soft=0)
    box((0, 11, 3), (26, 0.2, 7), wall)
    box((-7.5, 4, 3), (0.2, 26, 7), wall)
    if room.get("window"):
        for x in (-5, -1.7, 1.6, 4.9):
            box((x, 10.86, 3.1), (2.7, 0.06, 3.6), glowing("#eaf4ff", 3.4))
            box((x, 10.8, 3.1), (0.07, 0.08, 3.6), wood)
            box((x, 10.8, 3.4), (2.7, 0.08, 0.07), wood)
    else:
        for x in (-5.2, -2.2, 0.8, 3.8):
            box((x, 10.85, 3.2), (1.7, 0.06, 1.25), glowing(room["light"], 0.9))
            box((x, 10.88, 3.2), (1.9, 0.06, 1.45), wood)
    for row, y in enumerate((0.6, 3.9, 7.2)):
        for x in (-4.4, -0.9, 2.6):
            x += 0.5 * row
            box((x, y, 1.12), (1.9, 1.25, 0.09), wood)
            for dx in (-0.75, 0.75):
                box((x + dx, y, 0.55), (0.09, 0.9, 1.1), wood)
            for side in (-1, 1):
                box((x + side * 1.35, y, 0.66), (0.72, 0.8, 0.12), seat)
                box((x + side * 1.68, y, 1.2), (0.08, 0.8, 1.0), wood)
                for dx, dy in ((-0.3, -0.33), (-0.3, 0.33), (0.3, -0.33), (0.3, 0.33)):
                    box((x + side * 1.35 + dx, y + dy, 0.3), (0.06, 0.06, 0.6), wood)
                round_thing((x + side * 0.55, y, 1.18), 0.27, 0.03, white)
            round_thing((x, y + 0.25, 1.25), 0.07, 0.2, white, 0.05)
            for _ in range(5):
                place(leaf(0.35), (x, y + 0.25, 1.42), (rnd.uniform(-0.8, 0.8), rnd.uniform(-1.2, 0.2), rnd.random() * 6), 0.26).data.materials.append(leafy)
            hang(room["shape"], x, y, room["lamp"])
    for plant in range(room.get("plants", 0)):
        x, y = (-6.6, 1.5 + plant * 1.9) if plant < 4 else (-5 + (plant - 4) * 2.7, 10.1)
        round_thing((x, y, 0.35), 0.3, 0.7, white, 0.42)
        for _ in range(26):
            turn = (rnd.uniform(-0.7, 0.7), rnd.uniform(-1.5, -0.2), rnd.random() * 6.3)
            place(leaf(0.3, 0.15), (x, y, 0.8 + rnd.random() * 0.9), turn, rnd.uniform(0.7, 1.2)).data.materials.append(leafy)

    scene = bpy.context.scene
    scene.world = bpy.data.worlds.new("air")
    scene.world.use_nodes = True
    scene.world.node_tree.nodes["Background"].inputs[0].default_value = rgb(room["light"])
    scene.world.node_tree.nodes["Background"].inputs[1].default_value = 0.55 if room.get("window") else 0.3
    made = bpy.data.lights.new("lamp", "AREA")
    made.energy, made.size, made.color = 620, 7, rgb(room["light"])[:3]
    light = bpy.data.objects.new("lamp", made)
    bpy.context.collection.objects.link(light)
    light.location, light.rotation_euler = (3, -3, 6.5), (0.5, 0.35, 0)
    eye = bpy.data.cameras.new("eye")
    eye.lens = 34
    camera = bpy.data.objects.new("eye", eye)
    bpy.context.collection.objects.link(camera)
    camera.location = Vector((2.6, -5.2, 2.7))
    camera.rotation_euler = (Vector((-0.9, 4.0, 1.5)) - camera.location).to_track_quat("-Z", "Y").to_euler()
    eye.dof.use_dof, eye.dof.focus_distance, eye.dof.aperture_fstop = True, 7.5, 0.25
    scene.camera = camera


def cook(name, upright):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    rnd.seed(name)
    dish = MENU[name]
    kitchen = Kitchen()
    holder, outline = vessel(dish["vessel"])
    holder["holds"] = True
    if dish["vessel"] == "pizza":
        holder.location.z = 0
    distance = dish.get("distance", 16 if dish.get("upright") else 12.6)
    if upright and not dish.get("upright"):
        distance *= 1.3
    studio(dish["table"], dish.get("angle", 48), distance, dish.get("centre", 0.45))
    if "rice" in dish:
        rice(**dish["rice"])
    if "noodles" in dish:
        noodles(*dish["noodles"])
    if dish.get("fill"):
        drop(dish["fill"], 1.4, dish.get("spread", 1.3), kitchen)
    if "soup" in dish:
        colour, dark, oil = dish["soup"]
        liquid(colour, dark, dish["level"], inner_radius(outline, dish["level"]), oil)
    if "stack" in dish:
        stack(dish["stack"])
    if "skewers" in dish:
        skewers(*dish["skewers"], kitchen)
    if "drink" in dish:
        drink(*dish["drink"], kitchen)
    if dish.get("foam"):
        for line in range(6):
            at = (0.05, 0.72 - line * 0.25, dish["level"])
            place(kitchen["foam"][0][0], at, (0, 0, 0.05), (0.5 + 0.42 * math.sin(0.5 + line * 0.5), 1, 1))
        place(kitchen["foam"][0][0], (0.05, -0.1, dish["level"]), (0, 0, 1.57), (1.7, 0.3, 1))
    for kind, spots in dish.get("laid", []):
        lay(kind, spots, kitchen)
    if dish.get("top"):
        sprinkle(dish["top"], dish.get("top_radius", 1.6), kitchen)
    scattered(dish.get("beside", []), kitchen, dish.get("nearest", 3.1), not upright)
    if dish.get("sticks", True) and not upright:
        chopsticks()


def photograph(name, width, height):
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    # Videos need pictures without noise, which would flicker and take up their bandwidth.
    scene.cycles.samples = 120 if height > width else 36
    scene.cycles.use_denoising = False
    scene.cycles.max_bounces = 5
    scene.cycles.use_adaptive_sampling = True
    scene.cycles.adaptive_threshold = 0.015 if height > width else 0.03
    scene.cycles.sample_clamp_indirect = 2.5
    scene.cycles.caustics_reflective = scene.cycles.caustics_refractive = False
    scene.render.resolution_x, scene.render.resolution_y = width, height
    scene.view_settings.view_transform = "Filmic"
    scene.view_settings.look = "High Contrast"
    scene.view_settings.exposure = 0.62
    scene.render.image_settings.file_format = "PNG"
    with tempfile.TemporaryDirectory() as folder:
        scene.render.filepath = f"{folder}/raw.png"
        bpy.ops.render.render(write_still=True)
        raw = cv2.imread(scene.render.filepath)
    smooth = cv2.fastNlMeansDenoisingColored(raw, None, 5, 9, 5, 17)
    album = Path(__file__).parent.parent / "backend" / "dishes"
    cv2.imwrite(str(album / f"{name}.webp"), smooth, [cv2.IMWRITE_WEBP_QUALITY, 78])


for wanted in names or [*MENU, *ROOMS, *(f"{name}-upright" for name in IN_VIDEOS)]:
    name, _, variant = wanted.partition("-")
    upright = bool(variant or MENU.get(name, {}).get("upright"))
    furnish(name) if name in ROOMS else cook(name, upright)
    photograph(wanted, *((500, 890) if upright else (600, 450)))
